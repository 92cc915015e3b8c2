import { isJsonMap, type Json, type JsonMap } from '../../../json/json';
import { readJsonPath } from '../../../json/read';
import { translate } from '../../../texts/translate';
import { kindOf, noDeviceType } from '../kinds';
import { namedRecord, type ObjectRecord } from './objectRecord';

/** Wraps an old-cabinet object in the record class of its kind. The record reads the given map itself, not a copy. */
export function parseObjectRecord(json: JsonMap): ObjectRecord;
export function parseObjectRecord(json: JsonMap | undefined): ObjectRecord | undefined;
export function parseObjectRecord(json: JsonMap | undefined): ObjectRecord | undefined {
  if (!json) return undefined;
  const { record: FittingRecord } = kindOf({ json });
  return new FittingRecord(json);
}

type JsonPath = readonly string[];

/** An object embedded in another one's JSON, such as the heater of a programme. */
export function linkedRecord({ json }: ObjectRecord, ...path: JsonPath): ObjectRecord | undefined {
  return parseObjectRecord(readJsonPath(path, json, 'map'));
}

/** Undefined if there is no such list. */
export function linkedRecords({ json }: ObjectRecord, ...path: JsonPath): ObjectRecord[] | undefined {
  return readJsonPath(path, json, 'list')
    ?.filter((item: Json) => isJsonMap(item))
    .map((item) => parseObjectRecord(item));
}

/** The heat source or mixer that a heating programme controls. */
export const controlDeviceOf = (programme: ObjectRecord) => drivenDevice(programme, 'boil_device');

export const pumpDeviceOf = (programme: ObjectRecord) => drivenDevice(programme, 'pump_device');

function drivenDevice(programme: ObjectRecord, key: string): ObjectRecord | undefined {
  const needsNone = readJsonPath(['config', key], programme.json, 'integer') === noDeviceType;
  return needsNone ? noControlRecord() : linkedRecord(programme, 'config', key);
}

/** The choice "nothing to control" in a list of devices. */
export const noControlRecord = () => namedRecord(translate('Управление не требуется'), noDeviceType);

const thermometer = 1889;

/** The boiler's built-in thermometer, which is not a device of its own. */
export const builtInSensor = () => namedRecord(translate('Встроенный датчик котла'), thermometer);

/** The sensor from which a boiler adapter reads the room temperature. */
export function roomSensorOf(adapter: ObjectRecord): ObjectRecord | undefined {
  const isBuiltIn = readJsonPath(['config', 'room_temperature'], adapter.json, 'integer') === noDeviceType;
  return isBuiltIn ? builtInSensor() : linkedRecord(adapter, 'config', 'room_temperature_device');
}
