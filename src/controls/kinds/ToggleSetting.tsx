import { observer } from 'mobx-react-lite';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { bindSetting, type KindProps } from './kind';

export default observer(function ToggleSetting(props: KindProps<'toggle'>) {
  const { control, title } = props;
  return <SwitchRow title={title} bound={bindSetting(props, control)} />;
});
