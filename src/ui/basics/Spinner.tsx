import styles from './Spinner.module.css';

interface SpinnerProps {
  size?: number;
  /** For screen readers, where nothing else says what is going on. */
  label?: string;
}

/** Turns while something is on its way, in the colour of the text around it. */
export function Spinner({ size = 20, label }: SpinnerProps) {
  return <span className={styles.spinner} style={{ '--size': `${size}px` }} role={label && 'img'} aria-label={label} />;
}
