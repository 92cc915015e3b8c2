import styles from './StatusDot.module.css';

interface StatusDotProps {
  state: 'online' | 'offline' | 'inactive' | 'unknown';
  /** For screen readers, if no text beside the dot names the state. */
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
