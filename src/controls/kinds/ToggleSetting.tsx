import { observer } from 'mobx-react-lite';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import { bindSetting, type KindProps } from './kind';

export default observer(function ToggleSetting(props: KindProps<'toggle'>) {
  const { control, title, description } = props;
  return <SwitchRow title={title} description={description} bound={bindSetting(props, control)} />;
});
