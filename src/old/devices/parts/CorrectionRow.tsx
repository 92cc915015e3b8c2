import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { hasEarlyController } from '../../../core/model/old/controller';
import { isKind } from '../../../core/model/old/kinds';
import { MeasuringBlockRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { editNumber } from '../../../ui/fields/editNumber';
import { type NumberRange, roundTo, withUnit, writeNumber } from '../../../ui/fields/number';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { inputKind } from '../sensors/inputKind';
import { isAirChannel } from '../thermostat/channels';
import { bindSensor } from './sensorSetting';

interface CorrectionRowProps extends HolderProps {
  unit: string;
}

/** The correction added to a device's readings. The oldest controllers don't support it for every kind. */
export const CorrectionRow = observer(function CorrectionRow({ holder, unit }: CorrectionRowProps) {
  const navigator = useNavigator();
  const { record } = holder;
  if (!canCorrect(record)) return null;
  const title = translate('Correction');
  const bound = bindSensor(holder, 'correction', 0);
  const value = bound.value!;
  const editCorrection = (set: (value: number) => void) => {
    const question = { title, description: translate('device.correction'), value, unit, ...rangeOf(record) };
    return editNumber(navigator, question, (correction) => set(roundTo(correction, 1)));
  };
  return (
    <PickerRow
      title={title}
      value={withUnit(writeNumber(value, 1), unit)}
      bound={bound}
      pick={editCorrection}
      needsConnection
      id="device.correction"
    />
  );
});

const kindsWithoutEarlyCorrection = ['climateSensor', 'analogSensor', 'thermostat'] as const;

function canCorrect(record: ObjectRecord): boolean {
  return !hasEarlyController(record) || !kindsWithoutEarlyCorrection.some((kind) => isKind(record, kind));
}

function rangeOf(record: ObjectRecord): NumberRange {
  if (record instanceof MeasuringBlockRecord) {
    const [min, max] = record.inputRange;
    const isAroundZero = inputKind(record.inputType ?? 0) === 'temperature' && min < 0 && max > 0;
    const width = widthOf(record);
    return { ...(isAroundZero ? { min, max } : { min: -width, max: width }), step: 1, decimals: 1 };
  }
  if (isKind(record, 'batterySensor')) return { min: -100, max: 100, step: 1 };
  return { min: minCorrection(record), max: 100, step: 0.1 };
}

function minCorrection(record: ObjectRecord): number {
  if (isKind(record, 'thermostat')) return -40;
  if (isKind(record, 'modbusThermostat')) return isAirChannel(record) ? -9.9 : -40;
  return -100;
}

/** The width of an input's range. An input for a current or a voltage has a scale that the user sets. */
function widthOf({ inputType = 0, inputRange: [min, max], json }: MeasuringBlockRecord): number {
  const scaleEnd = (key: string) => readJsonPath(['config', 'remap', key], json, 'number');
  const hasScale = inputKind(inputType) === 'scaled';
  const width = hasScale ? (scaleEnd('linear_max') ?? max) - (scaleEnd('linear_min') ?? min) : 0;
  return Math.abs(width) || max - min;
}
