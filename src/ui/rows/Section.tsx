import { type ReactNode, useId } from 'react';
import { type Help } from '../basics/explain';
import { HelpButton } from '../basics/HelpButton';
import styles from './Section.module.css';

interface SectionProps {
  title?: string;
  footer?: ReactNode;
  help?: Help;
  /** "plain" reaches from edge to edge, "card" has round corners and space around it. */
  look?: 'plain' | 'card';
  children: ReactNode;
}

/** A group of rows with hairlines between them. */
export function Section({ title, footer, help, look = 'plain', children }: SectionProps) {
  const titleId = useId();
  return (
    <section className={`${styles.section} ${styles[look]}`} aria-labelledby={title && titleId}>
      {title && (
        <header className={styles.header}>
          <h2 id={titleId}>{title}</h2>
          {help && <HelpButton help={help} />}
        </header>
      )}
      <div className={styles.rows}>{children}</div>
      {footer && <p className={styles.footer}>{footer}</p>}
    </section>
  );
}
