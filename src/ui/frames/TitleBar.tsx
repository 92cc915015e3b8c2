import type { ReactElement, ReactNode } from 'react';
import { BackButton } from '../navigation/BackButton';
import { useHeading } from '../navigation/page';
import styles from './TitleBar.module.css';

interface TitleBarProps {
  /** A choice between views can stand in its place. */
  title: string | ReactElement;
  action?: ReactNode;
  /** In place of the usual way back. */
  back?: ReactNode;
  /** Names the title. */
  id?: string;
}

/** The bar of a page: the way back, its title in the middle, and what can be done with the whole page. */
export function TitleBar({ title, action, back = <BackButton />, id }: TitleBarProps) {
  useHeading(typeof title === 'string' ? title : undefined);
  return (
    <header className={styles.bar}>
      <div className={styles.start}>{back}</div>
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
