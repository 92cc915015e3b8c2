import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { editLimits } from '../../../ui/fields/editLimits';
import type { NumberRange } from '../../../ui/fields/number';
import { useNavigator } from '../../../ui/navigation/page';
import { RangeRow } from '../../../ui/rows/RangeRow';
import { adapterCommand } from './setting';

interface LimitsRowProps extends HolderProps {
  title: string;
  /** The adapter's settings that hold the limits. */
  keys: readonly [low: string, high: string];
  range: NumberRange;
  /** Where the row's scale ends, if not at `range.max`. */
  scaleEnd?: number;
  id: string;
}

/** Shows two limits of the adapter, and sends changes of both in one command. */
export const LimitsRow = observer(function LimitsRow({ holder, title, keys, range, scaleEnd, id }: LimitsRowProps) {
  const navigator = useNavigator();
  const { min, max, step, unit } = range;
  const [lowKey, highKey] = keys;
  const readLimit = (key: string) => readJsonPath(['config', key], holder.record.json, 'number');
  const readLimits = () => ({ low: readLimit(lowKey), high: readLimit(highKey) });
  const save = ({ low, high }: Partial<ReturnType<typeof readLimits>>) => {
    const params: JsonMap = {};
    if (low !== undefined) params[lowKey] = low;
    if (high !== undefined) params[highKey] = high;
    const values = Object.fromEntries(Object.entries(params).map(([key, value]) => [`config.${key}`, value]));
    void holder.change(values, adapterCommand, params, undefined, { staleSnapshots: 1 });
  };
  const edit = () => editLimits(navigator, { ...range, read: readLimits, gap: step, sliderStep: step, title }, save);
  return (
    <RangeRow {...readLimits()} title={title} min={min} max={scaleEnd ?? max} unit={unit} onPress={edit} id={id} />
  );
});
