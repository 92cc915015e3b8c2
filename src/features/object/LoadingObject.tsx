import { translate } from '../../core/texts/translate';
import { Spinner } from '../../ui/basics/Spinner';
import styles from './page.module.css';

/** Shown while an object, or what a page needs of it, is loading. */
export const LoadingObject = () => (
  <p className={styles.loading} role="status">
    <Spinner label={translate('Loading')} />
  </p>
);
