import styles from './Spinner.module.css';

interface SpinnerProps {
  size?: number;
  /** For screen readers, if no text says what is happening. */
  label?: string;
}

/** A progress spinner in the colour of the text around it. */
export function Spinner({ size = 20, label }: SpinnerProps) {
  return <span className={styles.spinner} style={{ '--size': `${size}px` }} role={label && 'img'} aria-label={label} />;
}
