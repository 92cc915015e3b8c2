import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { StatusDot } from '../../ui/basics/StatusDot';
import styles from '../picker/picker.module.css';

/** Explains the status dots beside controllers. */
export const ConnectionLegend = observer(function ConnectionLegend() {
  return (
    <p className={styles.legend}>
      <span>
        <StatusDot state="offline" />
        {translate('picker.offline')}
      </span>
      <span>
        <StatusDot state="online" />
        {translate('picker.online')}
      </span>
    </p>
  );
});
