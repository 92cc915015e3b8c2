import { readJsonPath, valueIn } from '../../core/json/read';
import { isKind, kindCodeOf } from '../../core/model/kinds';
import { firstContactInput } from '../../core/model/records/devices';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { linkedRecord } from '../../core/model/records/parse';
import { translate } from '../../core/texts/translate';

export interface TileValue {
  caption: string;
  value: string;
}

type Format = (value: number) => string;

const noValue = '--';
const mixingUnit = 160;

const withoutDecimals: Format = (value) => value.toFixed(0);
const withTenths: Format = (value) => value.toFixed(1);
/** Keeps all decimals, and gives an integer one. */
const exact: Format = (value) => (Number.isInteger(value) ? withTenths(value) : String(value));
/** Small currents differ only by their decimals. */
const fine: Format = (value) => (Math.abs(value) < 10 ? value.toPrecision(2) : withoutDecimals(value));

const read = ({ json }: ObjectRecord, path: string) => readJsonPath(path.split('.'), json, 'number');
const textAt = ({ json }: ObjectRecord, path: string) => {
  const text = valueIn(json, path);
  return typeof text === 'string' ? text : undefined;
};

/** The limits outside which a device raises an alarm. */
function range(record: ObjectRecord, unit: string, format = withoutDecimals, missing = noValue): string {
  const limitText = (key: string) => {
    const value = read(record, `config.${key}`);
    return value === undefined ? missing : `${format(value)}${unit}`;
  };
  return `${limitText('pm_min')}...${limitText('pm_max')}`;
}

/** Contacts have no limits. */
function isMeasuring(record: ObjectRecord): boolean {
  const type = readJsonPath(['info', 'type', 'system_type'], record.json, 'integer') ?? -1;
  return type < firstContactInput && type !== 0;
}

/** The line of text on the tile of a device that measures. */
export function valueLine(record: ObjectRecord): string {
  if (isKind(record, 'measuringBlock')) {
    const unit = textAt(record, 'config.remap.units') ?? '';
    return isMeasuring(record) ? range(record, unit, withoutDecimals, `0${unit}`) : '';
  }
  if (isKind(record, 'carbonMonoxideSensor')) return `0...${withoutDecimals(read(record, 'config.pm_max') ?? 0)}ppm`;
  if (isKind(record, 'batterySensor')) {
    const limit = read(record, 'config.pm_min');
    return limit === undefined ? noValue : `${withoutDecimals(limit)}%`;
  }
  if (isKind(record, 'analogSensor')) return range(record, textAt(record, 'config.unit') ?? '%', fine);
  if (isKind(record, 'humiditySensor')) return range(record, '%');
  if (isKind(record, 'keyFob')) return linkedRecord(record, 'config', 'device')?.name ?? '';
  return range(record, '°');
}

/** The two values of an adapter or a mixer. */
export function valuePair(record: ObjectRecord): TileValue[] {
  const value = (caption: string, path: string, unit: string, format = withoutDecimals): TileValue => {
    const number = read(record, path);
    return { caption: translate(caption), value: number === undefined ? noValue : `${format(number)}${unit}` };
  };
  if (isKind(record, 'pwmAdapter')) {
    const unit = textAt(record, 'state.output_units') ?? '';
    return [value('Выход', 'state.output', unit), value('Вход', 'state.input', unit)];
  }
  if (isKind(record, 'voltageAdapter'))
    return [value('Выход', 'state.output', '%'), value('Мощность насоса', 'state.input', translate('Вт'))];
  const isExact = kindCodeOf(record) === mixingUnit;
  const format = isExact ? exact : withTenths;
  const target = value('Поддерживается в теплоносителе', 'config.value', '°', format);
  if (isExact && target.value === noValue) target.value = `${exact(0)}°`;
  return [target, value('Сейчас в теплоносителе', 'state.agent_value', '°', format)];
}
