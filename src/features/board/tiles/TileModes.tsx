import { observer } from 'mobx-react-lite';
import { availableModes, modeControlOf, ownMode } from '../../../core/catalog/binding/modes';
import {
  comfortMode,
  economyMode,
  offMode,
  requestMode,
  scheduleMode,
  standardMode,
  summerMode,
} from '../../../core/model/workingModes';
import { ModePicker } from './ModePicker';
import { useTile } from './tile';

const orders = {
  circuit: [economyMode, standardMode, comfortMode, requestMode, summerMode, scheduleMode, ownMode, offMode],
  programme: [economyMode, standardMode, comfortMode, scheduleMode, summerMode, offMode],
};

/** The choice of the working mode, if the object has one. A heating programme has fewer modes than a circuit. */
export const TileModes = observer(function TileModes({ kind }: { kind: keyof typeof orders }) {
  const { object, commandId } = useTile();
  const control = modeControlOf(object);
  const modes = control ? availableModes(object, control) : [];
  const options = orders[kind].flatMap((mode) => modes.filter(({ value }) => value === mode));
  return <ModePicker object={object} options={options} id={commandId} />;
});
