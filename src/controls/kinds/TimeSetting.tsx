import { observer } from 'mobx-react-lite';
import { DateTimeRow } from '../../ui/dates/DateTimeRow';
import { bindSetting, convert, type KindProps } from './kind';
import { readTime, writeTime } from './timeValue';

export default observer(function TimeSetting(props: KindProps<'time' | 'clock' | 'datetime'>) {
  const { control, title } = props;
  const { kind } = control;
  const bound = convert(
    bindSetting(props, control),
    (seconds) => readTime(kind, seconds),
    (time) => writeTime(kind, time),
  );
  return <DateTimeRow title={title} bound={bound} kind={kind === 'datetime' ? 'day' : kind} />;
});
