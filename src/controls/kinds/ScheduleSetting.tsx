import { observer } from 'mobx-react-lite';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { bindSetting, type KindProps } from './kind';

const SchedulePage = lazy(() => import('../schedule/SchedulePage'));

export default observer(function ScheduleSetting(props: KindProps<'schedule'>) {
  const { object, control, title } = props;
  const navigator = useNavigator();
  const { isBusy, hasFailed, isEnabled, whyNot } = bindSetting(props, control);
  return (
    <CommandOutline isBusy={isBusy} hasFailed={hasFailed}>
      <Row
        title={title}
        isDisabled={!isEnabled}
        whyNot={whyNot}
        onPress={() => void navigator.push(SchedulePage, { object, control, title }, { title })}
      />
    </CommandOutline>
  );
});
