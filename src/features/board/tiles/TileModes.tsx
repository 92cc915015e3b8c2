import { observer } from 'mobx-react-lite';
import { availableModes, modeControlOf } from '../../../core/catalog/binding/modes';
import { ModePicker } from './ModePicker';
import { useTile } from './tile';

const orders = {
  circuit: [1, 2, 3, 5, 4, 6, 7, 0],
  system: [1, 2, 3, 6, 4, 0],
};

/** The choice of the working mode, if the object has one. A heating system has fewer modes than a circuit. */
export const TileModes = observer(function TileModes({ kind }: { kind: keyof typeof orders }) {
  const { object, commandId } = useTile();
  const control = modeControlOf(object);
  const modes = control ? availableModes(object, control) : [];
  const options = orders[kind].flatMap((mode) => modes.filter(({ value }) => value === mode));
  return <ModePicker object={object} options={options} id={commandId} />;
});
