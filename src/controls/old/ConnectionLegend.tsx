import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { StatusDot } from '../../ui/basics/StatusDot';
import styles from '../picker/picker.module.css';

/** Explains the status dots beside controllers. */
export const ConnectionLegend = observer(function ConnectionLegend() {
  return (
    <p className={styles.legend}>
      {(['offline', 'online'] as const).map((state) => (
        <span key={state}>
          <StatusDot state={state} />
          {translate(`picker.${state}`)}
        </span>
      ))}
    </p>
  );
});
