import { observer } from 'mobx-react-lite';
import { timeText } from '../../ui/dates/timeText';
import { Row } from '../../ui/rows/Row';
import type { KindProps } from './kind';
import styles from './Readout.module.css';
import { readMoment } from './timeValue';

/** A moment that the controller reports, below its title if the row is narrow. */
export default observer(function Readout({ object, control, title }: KindProps<'readout'>) {
  const moment = readMoment(object.valueAt(control.path));
  const text = moment ? timeText('moment', moment) : '—';
  return (
    <div className={styles.frame}>
      <Row title={title} value={<span className={styles.time}>{text}</span>} />
    </div>
  );
});
