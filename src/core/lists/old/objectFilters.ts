import { readJsonPath } from '../../json/read';
import { controllerTitles } from '../../model/old/controllerNames';
import { type KindName, kindCodeOf, kindOf, kinds } from '../../model/old/kinds';
import { isSocket } from '../../model/old/outputCode';
import { DeviceRecord } from '../../model/old/records/devices';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import type { SystemRecord } from '../../model/old/records/systems';
import { translate } from '../../texts/translate';
import type { FilterGroup } from './filterPanel';

type Test = (row: ObjectRecord) => boolean;

/** Also reads an object's "type", of which `isKind` knows only the family. */
const ofKind =
  (...names: KindName[]): Test =>
  (row) => {
    const kind = kinds.get(kindCodeOf(row) ?? 0) ?? kindOf(row);
    return names.some((name) => kind.kindNames.includes(name));
  };

/** The type code of the device at a measuring block's input; 0 if there is none. */
const inputTypeOf = (row: ObjectRecord) =>
  ofKind('measuringBlock')(row) ? (readJsonPath(['info', 'type', 'system_type'], row.json, 'integer') ?? -1) : 0;
/** From this type on, inputs have two states and no readings. */
const firstTwoStateType = 3000;
const isAnalogInput = (row: ObjectRecord) => inputTypeOf(row) !== 0 && inputTypeOf(row) < firstTwoStateType;

const hasInterface =
  (...groups: number[]): Test =>
  (row) =>
    row instanceof DeviceRecord && groups.includes(row.interfaceGroup ?? -1);

/** The state code of a wireless socket without a connection. */
const socketOffline = 1;

function isConnected(row: ObjectRecord): boolean {
  if (!(row instanceof DeviceRecord)) return false;
  const connection = readJsonPath(['connection'], row.json, 'integer');
  if (connection !== undefined) return connection === 1;
  return isSocket(row) ? row.stateCode !== socketOffline : row.isConnected;
}

/** The types of devices that notifications can concern. */
const notifyingTypes: Readonly<Record<string, Test>> = {
  Systems: ofKind('system'),
  'Analog sensors': (row) => ofKind('climateSensor', 'batterySensor', 'analogSensor')(row) || isAnalogInput(row),
  'Discrete sensors': (row) => ofKind('discreteSensor')(row) || inputTypeOf(row) >= firstTwoStateType,
  'Handle devices': ofKind('actuator'),
  Photocameras: () => false,
  'Boiler adapters': ofKind('boilerAdapter', 'buderusAdapter'),
  'TouchMemory key': ofKind('touchKey'),
  'Radio buttons': ofKind('keyFob'),
};

const deviceTypes: Readonly<Record<string, Test>> = {
  ...notifyingTypes,
  Counters: ofKind('counter'),
  Mixers: ofKind('mixerDrive'),
  'LoRa adapters': ofKind('loraAdapter'),
  Thermostates: ofKind('thermostat', 'modbusThermostat'),
  'Измерительный блок 8К': ofKind('measuringBlock'),
  'Адаптеры интерфейсов': ofKind('pwmAdapter', 'voltageAdapter'),
};

const connectionTypes: Readonly<Record<string, Test>> = {
  'Wired connection': hasInterface(1),
  'Radio connection': hasInterface(2),
  Embedded: hasInterface(0, 3, 4, 5),
};

const connectionStates: Readonly<Record<string, Test>> = {
  Connected: isConnected,
  Disconnected: (row) => row instanceof DeviceRecord && !isConnected(row),
};

const programmeTypes: Readonly<Record<string, Test>> = {
  Notification: ofKind('notification'),
  Security: ofKind('security'),
  'Heating programm': ofKind('heating'),
  'Sensors reaction': ofKind('sensorReaction'),
  Schedule: ofKind('schedule'),
};

const group = (
  name: string,
  rule: FilterGroup<ObjectRecord>['rule'],
  tests: Readonly<Record<string, Test>>,
): FilterGroup<ObjectRecord> => ({
  name: translate(name),
  rule,
  cases: Object.entries(tests).map(([key, accepts]) => ({ name: translate(key), accepts })),
});

const systemFilterName = () => translate('By System');

/** Whether a filter is the one by controller. */
export const isSystemFilter = ({ name }: { name: string }): boolean => name === systemFilterName();

function bySystem(systems: readonly SystemRecord[]): FilterGroup<ObjectRecord> {
  const titles = controllerTitles(systems);
  const systemCases = systems.map(({ systemId }, index) => ({
    name: titles[index]!,
    accepts: (row: ObjectRecord) => row.systemId === systemId,
  }));
  const foreignCase = {
    name: translate('Foreign systems'),
    accepts: (row: ObjectRecord) => !systemCases.some((one) => one.accepts(row)),
  };
  return { name: systemFilterName(), rule: 'chosen', cases: [...systemCases, foreignCase] };
}

const connectionFilters = () => [
  group('Connection type', 'chosenOrAll', connectionTypes),
  group('Connection state', 'chosen', connectionStates),
];

/** The filters for the old cabinet's devices; the user's controllers can be added later. */
export const deviceFilters = (systems: readonly SystemRecord[]): FilterGroup<ObjectRecord>[] => [
  group('By device type', 'chosenOrAll', deviceTypes),
  ...connectionFilters(),
  bySystem(systems),
];

/** The filters for the old cabinet's notifications, by the objects that they concern. */
export const notificationFilters = (systems: readonly SystemRecord[]): FilterGroup<ObjectRecord>[] => [
  group('By device type', 'chosenOrAll', notifyingTypes),
  ...connectionFilters(),
  bySystem(systems),
];

export const programmeFilters = (systems: readonly SystemRecord[]): FilterGroup<ObjectRecord>[] => [
  group('By programm type', 'notRefused', programmeTypes),
  bySystem(systems),
];
