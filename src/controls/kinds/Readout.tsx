import { observer } from 'mobx-react-lite';
import { timeText } from '../../ui/dates/timeText';
import { Row } from '../../ui/rows/Row';
import type { KindProps } from './kind';
import { readMoment } from './timeValue';

/** A moment that the controller tells. */
export default observer(function Readout({ object, control, title }: KindProps<'readout'>) {
  const moment = readMoment(object.valueAt(control.path));
  return <Row title={title} value={moment ? timeText('moment', moment) : '—'} />;
});
