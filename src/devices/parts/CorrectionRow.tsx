import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { readJsonPath } from '../../core/json/read';
import { controllerGenerationOf } from '../../core/model/controller';
import { isKind } from '../../core/model/kinds';
import { DeviceRecord, MeasuringBlockRecord } from '../../core/model/records/devices';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { translate } from '../../core/texts/translate';
import { editNumber } from '../../ui/fields/editNumber';
import { type NumberRange, roundTo, withUnit, writeNumber } from '../../ui/fields/number';
import { useNavigator } from '../../ui/navigation/page';
import { PickerRow } from '../../ui/rows/PickerRow';
import { bindSensor } from './sensorSetting';

interface CorrectionRowProps extends HolderProps {
  unit: string;
}

/** What is added to the values that a device measures. The first controllers can't do it for every kind. */
export const CorrectionRow = observer(function CorrectionRow({ holder, unit }: CorrectionRowProps) {
  const navigator = useNavigator();
  const { record } = holder;
  if (!canCorrect(record)) return null;
  const title = translate('Correction');
  const bound = bindSensor(holder, 'correction', 0);
  const value = bound.value!;
  const pick = async () => {
    const description = translate('device.correction');
    const chosen = await editNumber(navigator, { title, description, value, unit, ...rangeOf(record) });
    return chosen === undefined ? undefined : roundTo(chosen, 1);
  };
  return (
    <PickerRow
      title={title}
      value={withUnit(writeNumber(value, 1), unit)}
      bound={bound}
      pick={pick}
      needsConnection
      id="device.correction"
    />
  );
});

const lateKinds = ['climateSensor', 'analogSensor', 'thermostat'] as const;

function canCorrect(record: ObjectRecord): boolean {
  const isFirst = ['Amber', 'Basalt'].includes(controllerGenerationOf(record) ?? '');
  return !isFirst || !lateKinds.some((kind) => isKind(record, kind));
}

function rangeOf(record: ObjectRecord): NumberRange {
  if (record instanceof MeasuringBlockRecord) {
    const [min, max] = inputRange(record);
    return { min, max, step: 1, decimals: 1 };
  }
  if (isKind(record, 'batterySensor')) return { min: -100, max: 100, step: 1 };
  const min = isKind(record, 'thermostat') ? -40 : isKind(record, 'modbusThermostat') ? lowestOfChannel(record) : -100;
  return { min, max: 100, step: 0.1 };
}

const air = 1;
const lowestOfChannel = (record: ObjectRecord) =>
  record instanceof DeviceRecord && record.channelIndex === air ? -9.9 : -40;

/** An input for a current or a voltage shows it on a scale of the user's own. */
function inputRange(block: MeasuringBlockRecord): readonly [min: number, max: number] {
  const { inputType = 0, inputRange: range } = block;
  if (inputType < 1000 || inputType >= 2000) return range;
  const end = (key: string) => readJsonPath(['config', 'remap', key], block.json, 'number');
  return [end('linear_min') ?? range[0], end('linear_max') ?? range[1]];
}
