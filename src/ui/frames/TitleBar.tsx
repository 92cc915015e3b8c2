import type { ReactElement, ReactNode } from 'react';
import { BackButton } from '../navigation/BackButton';
import { useHeading } from '../navigation/page';
import styles from './TitleBar.module.css';

interface TitleBarProps {
  /** A text, or an element such as a choice between views. */
  title: string | ReactElement;
  action?: ReactNode;
  /** Replaces the usual back button. */
  leading?: ReactNode;
  /** The title's test id. */
  id?: string;
}

/** The bar of a page: the back button, the title in the middle, and the actions for the whole page. */
export function TitleBar({ title, action, leading = <BackButton />, id }: TitleBarProps) {
  useHeading(typeof title === 'string' ? title : undefined);
  return (
    <header className={styles.bar}>
      <div className={styles.start}>{leading}</div>
      {typeof title === 'string' ? (
        <h1 className={styles.title} data-testid={id}>
          {title}
        </h1>
      ) : (
        title
      )}
      <div className={styles.end}>{action}</div>
    </header>
  );
}
