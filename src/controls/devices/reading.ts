import { readJsonPath } from '../../core/json/read';
import { isKind } from '../../core/model/kinds';
import { DeviceRecord, MeasuringBlockRecord } from '../../core/model/records/devices';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { withUnit, writeNumber } from '../../ui/fields/number';

/** What a device counts its values in; undefined for one that measures nothing. */
export function unitOf(record: ObjectRecord): string | undefined {
  const isOneOf = (...kinds: Parameters<typeof isKind>[1][]) => kinds.some((kind) => isKind(record, kind));
  const read = (...keys: string[]) => readJsonPath(['config', ...keys], record.json, 'text');
  if (record instanceof MeasuringBlockRecord) {
    const { inputType = 0 } = record;
    if (inputType >= 1000 && inputType < 2000) return read('remap', 'units') ?? '';
    return inputType >= 2000 && inputType < 3000 ? '°C' : undefined;
  }
  if (isOneOf('temperatureSensor', 'thermostat', 'modbusThermostat')) return '°';
  if (isOneOf('humiditySensor', 'batterySensor')) return '%';
  if (isOneOf('carbonMonoxideSensor')) return 'ppm';
  return isOneOf('analogSensor') ? (read('unit') ?? '%') : undefined;
}

/** What a device measures at the moment. */
export function readingText(record: ObjectRecord): string | undefined {
  const unit = unitOf(record);
  if (unit === undefined || !(record instanceof DeviceRecord) || !record.isConnected) return undefined;
  const { value } = record;
  return value === undefined ? undefined : withUnit(writeNumber(value, Number.isInteger(value) ? 0 : 1), unit);
}
