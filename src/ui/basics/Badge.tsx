import styles from './Badge.module.css';

/** A red dot, or a count on red. The text size of the phone leaves it as it is. */
export function Badge({ count, id }: { count?: number | string; id?: string }) {
  const text = count === undefined ? '' : String(count);
  const size = text ? Math.min(Math.max(7 * text.length + 8, 22), 50) : 9;
  return (
    <span className={styles.badge} style={{ width: size, height: size }} data-testid={id}>
      {text}
    </span>
  );
}
