import { observer } from 'mobx-react-lite';
import type { TabProps } from '../contents';
import { ConnectedDevices } from './devices/ConnectedDevices';

/** The modules of a Buderus installation. */
export default observer(function Modules({ object }: TabProps) {
  return <ConnectedDevices object={object} />;
});
