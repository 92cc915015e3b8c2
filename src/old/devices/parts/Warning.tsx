import styles from './Warning.module.css';

/** A warning among rows, above settings that don't fit together. */
export const Warning = ({ text }: { text: string }) => (
  <div className={styles.place}>
    <p className={styles.warning}>{text}</p>
  </div>
);
