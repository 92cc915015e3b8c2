import styles from './Badge.module.css';

/** A red dot, or a count on a red background. It ignores the text size that the user has set. */
export function Badge({ count, id }: { count?: number | string; id?: string }) {
  const text = count === undefined ? '' : String(count);
  const size = text ? Math.min(Math.max(7 * text.length + 8, 22), 50) : 9;
  return (
    <span className={styles.badge} style={{ width: size, height: size }} data-testid={id}>
      {text}
    </span>
  );
}
