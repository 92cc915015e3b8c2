import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { editLimits } from '../../../ui/fields/editLimits';
import type { NumberRange } from '../../../ui/fields/number';
import { useNavigator } from '../../../ui/navigation/page';
import { RangeRow } from '../../../ui/rows/RangeRow';
import { command } from './setting';

interface LimitsRowProps extends HolderProps {
  title: string;
  /** Where the adapter keeps the lower and the upper limit. */
  keys: readonly [low: string, high: string];
  range: NumberRange;
  /** Where the scale in the row ends, if not where the limits do. */
  end?: number;
  id: string;
}

/** Two limits that the adapter takes in one command. */
export const LimitsRow = observer(function LimitsRow({ holder, title, keys, range, end, id }: LimitsRowProps) {
  const navigator = useNavigator();
  const { min, max, step, unit } = range;
  const read = (key: string) => readJsonPath(['config', key], holder.record.json, 'number');
  const [lowKey, highKey] = keys;
  const limits = { low: read(lowKey) ?? min, high: read(highKey) ?? max };
  const save = ({ low, high }: typeof limits) => {
    const values = { [`config.${lowKey}`]: low, [`config.${highKey}`]: high };
    void holder.change(values, command, { [lowKey]: low, [highKey]: high }, undefined, { copies: 1 });
  };
  const edit = () => editLimits(navigator, { ...range, ...limits, gap: step, sliderStep: step, title }, save);
  return <RangeRow {...limits} title={title} min={min} max={end ?? max} unit={unit} onPress={edit} id={id} />;
});
