import { observer } from 'mobx-react-lite';
import type { TabProps } from '../contents';
import { childrenOf } from '../tabs';
import { Circuits } from './circuits/Circuits';
import { ConnectedDevices } from './devices/ConnectedDevices';

/** The circuits of a heating programme, or the devices connected to any other object. */
export default observer(function Children({ object }: TabProps) {
  return childrenOf(object.type) === 'circuits' ? <Circuits object={object} /> : <ConnectedDevices object={object} />;
});
