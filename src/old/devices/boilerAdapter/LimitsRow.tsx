import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { editLimits } from '../../../ui/fields/editLimits';
import type { NumberRange } from '../../../ui/fields/number';
import { useNavigator } from '../../../ui/navigation/page';
import { RangeRow } from '../../../ui/rows/RangeRow';
import { command } from './setting';

interface LimitsRowProps extends HolderProps {
  title: string;
  /** The adapter's settings that hold the limits. */
  keys: readonly [low: string, high: string];
  range: NumberRange;
  /** Where the row's scale ends, if not at `range.max`. */
  end?: number;
  id: string;
}

/** Shows two limits of the adapter, and sends changes of both in one command. */
export const LimitsRow = observer(function LimitsRow({ holder, title, keys, range, end, id }: LimitsRowProps) {
  const navigator = useNavigator();
  const { min, max, step, unit } = range;
  const [lowKey, highKey] = keys;
  const at = (key: string) => readJsonPath(['config', key], holder.record.json, 'number');
  const read = () => ({ low: at(lowKey), high: at(highKey) });
  const save = ({ low, high }: Partial<ReturnType<typeof read>>) => {
    const params: JsonMap = {};
    if (low !== undefined) params[lowKey] = low;
    if (high !== undefined) params[highKey] = high;
    const values = Object.fromEntries(Object.entries(params).map(([key, value]) => [`config.${key}`, value]));
    void holder.change(values, command, params, undefined, { staleSnapshots: 1 });
  };
  const edit = () => editLimits(navigator, { ...range, read, gap: step, sliderStep: step, title }, save);
  return <RangeRow {...read()} title={title} min={min} max={end ?? max} unit={unit} onPress={edit} id={id} />;
});
