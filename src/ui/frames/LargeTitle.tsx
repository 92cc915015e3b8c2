import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { useHeading } from '../navigation/page';
import { textWidth } from '../theme/textWidth';
import styles from './LargeTitle.module.css';

interface LargeTitleProps {
  title: string;
  /** A line under the title, gone as soon as the page scrolls. */
  subtitle?: ReactNode;
  /** Small from the beginning, and seen only once the page scrolls: the page itself begins with its name. */
  isLate?: boolean;
  leading?: ReactNode;
  trailing?: ReactNode;
  /** What stays in sight with the title. */
  children?: ReactNode;
}

/** So many pixels of scrolling make the title small. */
const way = 44;

/** The head of a page, with a title that shrinks into the bar while the page scrolls. It comes first in what scrolls. */
export const LargeTitle = observer(function LargeTitle(props: LargeTitleProps) {
  const { title, subtitle, isLate, leading, trailing, children } = props;
  const head = useRef<HTMLElement>(null);
  useHeading(title);
  useEffect(() => {
    const shrink = ({ target }: Event) => {
      const scroller = target as Element;
      if (!scroller.contains(head.current)) return;
      const shrunk = Math.min(Math.max(scroller.scrollTop / way, 0), 1);
      head.current!.style.setProperty('--shrunk', String(shrunk));
    };
    document.addEventListener('scroll', shrink, { capture: true, passive: true });
    return () => document.removeEventListener('scroll', shrink, { capture: true });
  }, []);
  return (
    <header ref={head} className={styles.head} data-late={isLate || undefined}>
      <div className={styles.bar}>
        {leading}
        <div className={styles.texts}>
          <h1 className={styles.title} style={{ '--em': textWidth(title, 700) + 0.1 }}>
            {title}
          </h1>
          {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
        </div>
        {trailing}
      </div>
      {children}
    </header>
  );
});
