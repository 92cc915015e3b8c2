import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
import { kindOf, noControl } from '../kinds';
import { namedRecord, type ObjectRecord } from './objectRecord';

/** The record of the class that fits an object of the old cabinet. It reads the given map itself, not a copy. */
export function parseObjectRecord(json: JsonMap): ObjectRecord;
export function parseObjectRecord(json: JsonMap | undefined): ObjectRecord | undefined;
export function parseObjectRecord(json: JsonMap | undefined): ObjectRecord | undefined {
  if (!json) return undefined;
  const { record: FittingRecord } = kindOf({ json });
  return new FittingRecord(json);
}

type Place = readonly string[];

/** Another object that an object carries whole in its JSON, such as a programme its heater. */
export function linkedRecord({ json }: ObjectRecord, ...place: Place): ObjectRecord | undefined {
  return parseObjectRecord(readJsonPath(place, json, 'map'));
}

/** Undefined when there is no such list. */
export function linkedRecords({ json }: ObjectRecord, ...place: Place): ObjectRecord[] | undefined {
  return readJsonPath(place, json, 'list')
    ?.filter((item: Json) => isJsonMap(item))
    .map((item) => parseObjectRecord(item));
}

/** The heat source or mixer that a heating programme drives. */
export const controlDeviceOf = (programme: ObjectRecord) => drivenDevice(programme, 'boil_device');

export const pumpDeviceOf = (programme: ObjectRecord) => drivenDevice(programme, 'pump_device');

function drivenDevice(programme: ObjectRecord, key: string): ObjectRecord | undefined {
  const needsNone = readJsonPath(['config', key], programme.json, 'integer') === noControl;
  return needsNone ? noControlRecord() : linkedRecord(programme, 'config', key);
}

/** What is chosen in place of a device where none is to be controlled. */
export const noControlRecord = () => namedRecord(translate('Управление не требуется'), noControl);

const thermometer = 1889;

/** The thermometer that a boiler has itself, no device of its own. */
export const builtInSensor = () => namedRecord(translate('Встроенный датчик котла'), thermometer);

/** Where a boiler adapter takes the temperature of the room from. */
export function roomSensorOf(adapter: ObjectRecord): ObjectRecord | undefined {
  const isBuiltIn = readJsonPath(['config', 'room_temperature'], adapter.json, 'integer') === noControl;
  return isBuiltIn ? builtInSensor() : linkedRecord(adapter, 'config', 'room_temperature_device');
}
