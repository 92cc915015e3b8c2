import { observer } from 'mobx-react-lite';
import { bindSetting, type KindProps } from './kind';
import { OwnCurveRow } from './OwnCurveRow';

export default observer(function OtcSetting(props: KindProps<'otc'>) {
  const { control, title } = props;
  return <OwnCurveRow title={title} bound={bindSetting(props, control)} control={control} />;
});
