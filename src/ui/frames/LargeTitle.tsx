import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { useHeading } from '../navigation/page';
import { textWidth } from '../theme/textWidth';
import styles from './LargeTitle.module.css';

interface LargeTitleProps {
  title: string;
  /** A line under the title that fades out as the page scrolls. */
  subtitle?: ReactNode;
  /** Keeps the title small, and hidden until the page scrolls: for pages whose content begins with their name. */
  isLate?: boolean;
  leading?: ReactNode;
  trailing?: ReactNode;
  /** Stays visible below the title while the page scrolls. */
  children?: ReactNode;
}

/** The distance in pixels over which scrolling shrinks the title. */
const shrinkDistance = 44;

/** The header of a page. Its title shrinks into the bar as the page scrolls. Comes first in the scrolling content. */
export const LargeTitle = observer(function LargeTitle(props: LargeTitleProps) {
  const { title, subtitle, isLate, leading, trailing, children } = props;
  const header = useRef<HTMLElement>(null);
  useHeading(title);
  useEffect(() => {
    const shrink = ({ target }: Event) => {
      const scroller = target as Element;
      if (!scroller.contains(header.current)) return;
      const shrunk = Math.min(Math.max(scroller.scrollTop / shrinkDistance, 0), 1);
      // A late title appears in one step: a page that comes to rest half-way would show half of it.
      header.current!.style.setProperty('--shrunk', String(isLate ? Math.round(shrunk) : shrunk));
    };
    document.addEventListener('scroll', shrink, { capture: true, passive: true });
    return () => document.removeEventListener('scroll', shrink, { capture: true });
  }, [isLate]);
  return (
    <header ref={header} className={styles.head} data-late={isLate || undefined}>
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
