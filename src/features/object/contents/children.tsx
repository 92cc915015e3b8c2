import { observer } from 'mobx-react-lite';
import type { TabProps } from '../contents';
import { childrenOf } from '../tabs';
import { Circuits } from './circuits/Circuits';
import { ConnectedDevices } from './devices/ConnectedDevices';

/** What belongs to an object: the circuits of a heating system, else its devices. */
export default observer(function Children({ object }: TabProps) {
  return childrenOf(object.type) === 'circuits' ? <Circuits object={object} /> : <ConnectedDevices object={object} />;
});
