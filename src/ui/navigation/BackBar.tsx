import { BackButton } from './BackButton';
import styles from './navigation.module.css';

/** A bar with nothing but the back button. */
export function BackBar() {
  return (
    <div className={styles.bar}>
      <BackButton />
    </div>
  );
}
