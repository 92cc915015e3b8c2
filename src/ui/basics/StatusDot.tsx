import styles from './StatusDot.module.css';

interface StatusDotProps {
  state: 'online' | 'offline' | 'inactive' | 'unknown';
  /** For screen readers, where no text beside the dot says the same. */
  label?: string;
}

export function StatusDot({ state, label }: StatusDotProps) {
  return (
    <span
      className={`${styles.dot} ${styles[state]}`}
      {...(label ? { role: 'img', 'aria-label': label } : undefined)}
    />
  );
}
