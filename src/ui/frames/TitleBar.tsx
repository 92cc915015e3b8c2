import type { ReactNode } from 'react';
import { BackButton } from '../navigation/BackButton';
import styles from './TitleBar.module.css';

interface TitleBarProps {
  title: string;
  action?: ReactNode;
  /** In place of the usual way back. */
  back?: ReactNode;
}

/** The bar of a page: the way back, its title in the middle, and what can be done with the whole page. */
export function TitleBar({ title, action, back = <BackButton /> }: TitleBarProps) {
  return (
    <header className={styles.bar}>
      <div className={styles.start}>{back}</div>
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.end}>{action}</div>
    </header>
  );
}
