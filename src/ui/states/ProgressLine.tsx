import { observer } from 'mobx-react-lite';
import { ProgressBar } from 'react-aria-components/ProgressBar';
import { translate } from '../../core/texts/translate';
import styles from './ProgressLine.module.css';

/** A thin progress bar while something loads, otherwise a gap of the same height. */
export const ProgressLine = observer(function ProgressLine({ isBusy }: { isBusy: boolean }) {
  return (
    <div className={styles.line}>
      {isBusy && <ProgressBar className={styles.bar!} aria-label={translate('Loading')} isIndeterminate />}
    </div>
  );
});
