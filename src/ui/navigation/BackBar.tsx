import { BackButton } from './BackButton';
import styles from './navigation.module.css';

/** The least a page needs: the way back. */
export function BackBar() {
  return (
    <div className={styles.bar}>
      <BackButton />
    </div>
  );
}
