import { translate } from '../../core/texts/translate';
import { Spinner } from '../basics/Spinner';
import styles from './LoadingSpinner.module.css';

/** A spinner in the middle of the place whose content is still loading. */
export const LoadingSpinner = () => (
  <div className={styles.loading} role="status">
    <Spinner label={translate('Loading')} />
  </div>
);
