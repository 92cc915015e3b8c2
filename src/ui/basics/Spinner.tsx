import styles from './Spinner.module.css';

/** Turns while something is on its way, in the colour of the text around it. */
export function Spinner({ size = 20 }: { size?: number }) {
  return <span className={styles.spinner} style={{ '--size': `${size}px` }} />;
}
