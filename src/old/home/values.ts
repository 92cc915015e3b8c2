import { readJsonPath, valueIn } from '../../core/json/read';
import { isKind } from '../../core/model/old/kinds';
import { firstContactInput } from '../../core/model/old/records/devices';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import { linkedRecord } from '../../core/model/old/records/parse';
import { translate } from '../../core/texts/translate';

export interface TileValue {
  caption: string;
  value: string;
}

type Format = (value: number) => string;

const withoutDecimals: Format = (value) => value.toFixed(0);
const withTenths: Format = (value) => value.toFixed(1);
const withAllDecimals: Format = (value) => (Number.isInteger(value) ? withTenths(value) : String(value));
/** For small currents, which differ only by their decimals. */
const withTwoDigits: Format = (value) => (Math.abs(value) < 10 ? value.toPrecision(2) : withoutDecimals(value));

const withUnit = (value: number | undefined, unit: string, format = withoutDecimals) =>
  value === undefined ? '--' : `${format(value)}${unit}`;

const read = ({ json }: ObjectRecord, path: string) => readJsonPath(path.split('.'), json, 'number');
const textAt = ({ json }: ObjectRecord, path: string) => {
  const text = valueIn(json, path);
  return typeof text === 'string' ? text : undefined;
};

/** The line of text on a device's tile: the limits outside which it raises an alarm, or the device of a key fob. */
export function valueLine(record: ObjectRecord): string {
  const lowest = read(record, 'config.pm_min');
  const highest = read(record, 'config.pm_max');
  const range = (unit: string, format?: Format) =>
    `${withUnit(lowest, unit, format)}...${withUnit(highest, unit, format)}`;

  if (isKind(record, 'measuringBlock')) {
    const unit = textAt(record, 'config.remap.units') ?? '';
    return hasLimits(record) ? `${withUnit(lowest ?? 0, unit)}...${withUnit(highest ?? 0, unit)}` : '';
  }
  if (isKind(record, 'carbonMonoxideSensor')) return `0...${withUnit(highest ?? 0, 'ppm')}`;
  if (isKind(record, 'batterySensor')) return withUnit(lowest, '%');
  if (isKind(record, 'analogSensor')) return range(textAt(record, 'config.unit') ?? '%', withTwoDigits);
  if (isKind(record, 'humiditySensor')) return range('%');
  if (isKind(record, 'keyFob')) return linkedRecord(record, 'config', 'device')?.name ?? '';
  return range('°');
}

/** Whether a measuring block's input measures something. A contact has no limits, nor has an input of type 0. */
function hasLimits(block: ObjectRecord): boolean {
  const inputType = readJsonPath(['info', 'type', 'system_type'], block.json, 'integer');
  return inputType === undefined || (inputType !== 0 && inputType < firstContactInput);
}

/** The two values of an adapter or a mixer. */
export function valuePair(record: ObjectRecord): TileValue[] {
  if (isKind(record, 'pwmAdapter')) {
    const unit = textAt(record, 'state.output_units') ?? '';
    const inputUnit = textAt(record, 'state.input_units') ?? unit;
    return [
      { caption: translate('Выход'), value: withUnit(read(record, 'state.output'), unit) },
      { caption: translate('Вход'), value: withUnit(read(record, 'state.input'), inputUnit) },
    ];
  }
  if (isKind(record, 'voltageAdapter'))
    return [
      { caption: translate('Выход'), value: withUnit(read(record, 'state.output'), '%') },
      { caption: translate('Мощность насоса'), value: withUnit(read(record, 'state.input'), translate('Вт')) },
    ];
  const isMixingUnit = isKind(record, 'mixingUnit');
  const format = isMixingUnit ? withAllDecimals : withTenths;
  const target = read(record, 'config.value') ?? (isMixingUnit ? 0 : undefined);
  return [
    { caption: translate('Поддерживается в теплоносителе'), value: withUnit(target, '°', format) },
    { caption: translate('Сейчас в теплоносителе'), value: withUnit(read(record, 'state.agent_value'), '°', format) },
  ];
}
