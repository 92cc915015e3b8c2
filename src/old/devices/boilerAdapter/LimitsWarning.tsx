import styles from './boilerAdapter.module.css';

/** Tells that a setting lies beyond its limits. */
export const LimitsWarning = ({ text }: { text: string }) => (
  <div className={styles.warning}>
    <p>{text}</p>
  </div>
);
