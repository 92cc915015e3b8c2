import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { bindSetting, type KindProps } from './kind';

const SchedulePage = lazy(() => import('../schedule/SchedulePage'));

/** The working mode that follows the schedule. */
const scheduleMode = 6;

export default observer(function ScheduleSetting(props: KindProps<'schedule'>) {
  const { object, control, title } = props;
  const navigator = useNavigator();
  const { isBusy, hasFailed, isEnabled, whyNot } = bindSetting(props, control);
  const mode = object.valueAt('dashboard.mode.global');
  return (
    <CommandOutline isBusy={isBusy} hasFailed={hasFailed}>
      <Row
        title={title}
        value={mode == null ? undefined : translate(mode === scheduleMode ? 'schedule.inForce' : 'schedule.notInForce')}
        isDisabled={!isEnabled}
        whyNot={whyNot}
        onPress={() => void navigator.push(SchedulePage, { object, control, title }, { title })}
      />
    </CommandOutline>
  );
});
