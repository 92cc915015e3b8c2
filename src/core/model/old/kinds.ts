import type { JsonMap, ReadonlyJsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
import {
  ActuatorRecord,
  AnalogSensorRecord,
  BoilerAdapterRecord,
  CorrectedSensorRecord,
  DeviceRecord,
  DiscreteSensorRecord,
  MeasuringBlockRecord,
} from './records/devices';
import { ObjectRecord } from './records/objectRecord';
import {
  HeatingProgrammeRecord,
  NotificationProgrammeRecord,
  ProgrammeRecord,
  ScheduleProgrammeRecord,
  ScriptReferenceRecord,
  ScriptsProgrammeRecord,
  SecurityProgrammeRecord,
  SensorReactionRecord,
} from './records/programmes';
import { GsmLinkRecord, GsmModuleRecord, LinkRecord, SystemRecord, WifiRecord } from './records/systems';

type RecordClass = new (json: JsonMap) => ObjectRecord;

interface KindDetails {
  /** Text key of the short name. */
  short?: string;
  /** Path below "assets/icons/". */
  icon?: string;
  /** Path of the picture of a heating circuit. */
  circuit?: string;
}

/** Type codes; kind names for `isKind`; the record class; the text key of the kind's own name. */
type Row = readonly [
  codes: readonly number[],
  kindNames: readonly string[],
  record: RecordClass,
  name: string,
  more?: KindDetails,
];

export const universalSensors: readonly number[] = [416, 417];

const devices = [
  [[1889], ['temperatureSensor', 'climateSensor'], CorrectedSensorRecord, 'Termomter sensor', { short: 'Temperature' }],
  [[1569], ['humiditySensor', 'climateSensor'], CorrectedSensorRecord, 'Humidity sensor', { short: 'Humidity' }],
  [[321], ['batterySensor'], CorrectedSensorRecord, 'System AKB'],
  [[385], ['analogSensor'], AnalogSensorRecord, 'Current sensor'],
  [[1539], ['carbonMonoxideSensor'], DeviceRecord, 'CO sensor', { short: 'CO' }],
  [
    [737, 738],
    ['powerSensor', 'discreteSensor'],
    DiscreteSensorRecord,
    'Power supply sensor',
    { short: 'Power supply sensor_short' },
  ],
  [[1441], ['discreteSensor'], DiscreteSensorRecord, 'Door sensor', { short: 'Door sensor_short' }],
  [[714], ['discreteSensor'], DiscreteSensorRecord, 'Contact sensor', { short: 'Contact sensor_short' }],
  [universalSensors, ['discreteSensor'], DiscreteSensorRecord, 'Universal sensor', { short: 'Universal sensor_short' }],
  [[1473], ['discreteSensor'], DiscreteSensorRecord, 'Level sensor', { short: 'Level sensor_short' }],
  [[1537], ['discreteSensor'], DiscreteSensorRecord, 'Gas sensor', { short: 'Gas sensor_short' }],
  [[1665], ['discreteSensor'], DiscreteSensorRecord, 'Leak sensor', { short: 'Leak sensor_short' }],
  [[1697], ['discreteSensor'], DiscreteSensorRecord, 'Movement sensor', { short: 'Movement sensor_short' }],
  [[1761], ['discreteSensor'], DiscreteSensorRecord, 'Press sensor', { short: 'Press sensor_short' }],
  [[1857], ['discreteSensor'], DiscreteSensorRecord, 'Smoke sensor', { short: 'Smoke sensor_short' }],
  [[1891], ['measuringBlock'], MeasuringBlockRecord, 'Блок измерительный 8К'],
  [[1893], ['measuringBlock'], MeasuringBlockRecord, 'Блок измерительный универсальный 8К'],
  [[1, 2], ['boilerAdapter'], BoilerAdapterRecord, 'Boiler adapter'],
  [[3, 4, 5, 29, 30, 31, 32, 33, 34], ['boilerAdapter', 'bypassAdapter'], BoilerAdapterRecord, 'Boiler adapter'],
  [[1480], ['pwmAdapter'], DeviceRecord, 'Адаптер ШИМ'],
  [[1481], ['voltageAdapter'], DeviceRecord, 'Адаптер 0-10в'],
  [[1490, 1491, 1492, 1493, 1494, 1495], ['buderusAdapter'], DeviceRecord, 'Buderus'],
  [[8], ['mixer', 'mixerDrive'], DeviceRecord, 'Mixer adapter'],
  [
    [160],
    ['mixingUnit', 'mixerDrive'],
    DeviceRecord,
    'Адаптер смесительного узла отопления',
    { short: 'Адаптер смесительного узла' },
  ],
  [[9], ['loraAdapter'], DeviceRecord, 'Адаптер LoRa'],
  [[6, 7], ['counter'], DeviceRecord, 'Counter'],
  [[1890], ['thermostat'], DeviceRecord, 'Thermostat'],
  [[1892], ['modbusThermostat'], DeviceRecord, 'Thermostat'],
  [[6753, 6944, 6946, 6947, 7041], ['actuator'], ActuatorRecord, 'Relay'],
  [[6948], ['drive', 'actuator'], DeviceRecord, 'Relay'],
  [[353], ['keyFob'], DeviceRecord, 'Radio pult'],
  [[1633], ['touchKey'], DeviceRecord, 'TM key'],
  [[1409], ['camera'], DeviceRecord, 'Photocam'],
  [[32710], ['modbusChannel'], DeviceRecord, 'Modbus'],
  [[32711], ['radioChannel'], DeviceRecord, 'Radio'],
] as const satisfies readonly Row[];

const heating = 'prog/icon_prog_heating';
const circuit = (picture: string): KindDetails => ({ icon: heating, circuit: `equp/${picture}` });

export const notificationType = 32768;
export const sensorReactionType = 32771;
export const scheduleType = 32772;

/** Heating programmes: of a single relay or boiler, of a room, and of several circuits. */
export const classicProgramme = 32770;
const roomProgramme = 32775;
export const circuitsProgramme = 32776;
export const lowTemperatureCircuit = 32778;

const programmes = [
  [
    [notificationType],
    ['notification'],
    NotificationProgrammeRecord,
    'Notification programm',
    { icon: 'prog/icon_prog_push' },
  ],
  [[32769], ['security'], SecurityProgrammeRecord, 'Security programm', { icon: 'prog/icon_prog_security' }],
  [
    [sensorReactionType],
    ['sensorReaction'],
    SensorReactionRecord,
    'Sensors reaction programm',
    { icon: 'prog/icon_prog_alarm' },
  ],
  [[scheduleType], ['schedule'], ScheduleProgrammeRecord, 'Schedule programm', { icon: 'prog/icon_prog_sheduler' }],
  [
    [classicProgramme, roomProgramme, circuitsProgramme],
    ['heating'],
    HeatingProgrammeRecord,
    'Heating programm',
    { icon: heating },
  ],
  [[32777], ['circuit', 'heating'], HeatingProgrammeRecord, 'Heating boiler circuit', circuit('icon_prog_32777')],
  [
    [lowTemperatureCircuit],
    ['circuit', 'heating'],
    HeatingProgrammeRecord,
    'Low temperature mixing circuit',
    circuit('icon_prog_32778'),
  ],
  [
    [32779],
    ['circuit', 'heating'],
    HeatingProgrammeRecord,
    'High temperature mixing circuit',
    circuit('icon_prog_32778'),
  ],
  [
    [32780],
    ['circuit', 'heating'],
    HeatingProgrammeRecord,
    'High temperature direct circuit',
    circuit('icon_prog_32780'),
  ],
  [[32781], ['circuit', 'heating'], HeatingProgrammeRecord, 'DHW boiler circuit', circuit('icon_prog_32781')],
  [[32782], ['circuit', 'heating'], HeatingProgrammeRecord, 'Air conditioner circuit', circuit('icon_equip_8')],
  [[28501], ['scriptReference'], ScriptReferenceRecord, "User's programm", { icon: 'prog/icon_equip_28501' }],
  [[28502], ['scripts'], ScriptsProgrammeRecord, "User's programm"],
] as const satisfies readonly Row[];

/** The type of controllers whose model the cloud doesn't tell. */
const unknownSystem = 14719;

const systems = [
  [[unknownSystem], [], SystemRecord, 'QelvoObject', { icon: 'devices' }],
  [[14720], ['system14720'], SystemRecord, 'QelvoObject'],
  [[14721], ['system14721'], SystemRecord, 'QelvoObject'],
  [[14722], ['system14722'], SystemRecord, 'QelvoObject'],
  [[14723], ['system14723'], SystemRecord, 'QelvoObject'],
  [[14725], ['system14725'], SystemRecord, 'QelvoObject'],
  [[14726], ['system14726'], SystemRecord, 'QelvoObject'],
  [[14727], ['system14727', 'system14726'], SystemRecord, 'QelvoObject'],
] as const satisfies readonly Row[];

const wifiLink = 32773;
const gsmLink = 32774;

const links = [
  [[wifiLink], ['wifiLink'], WifiRecord, 'QelvoObject'],
  [[gsmLink], ['gsmLink'], GsmLinkRecord, 'QelvoObject'],
  [[32704], ['gsmModule'], GsmModuleRecord, 'QelvoObject'],
  [[32705], ['wifiModule'], WifiRecord, 'QelvoObject'],
  [[32706], ['ethernetModule'], LinkRecord, 'QelvoObject'],
  [[32709], ['messageLimits'], LinkRecord, 'QelvoObject'],
] as const satisfies readonly Row[];

type Family = 'device' | 'programme' | 'system' | 'link';
type Rows = typeof devices | typeof programmes | typeof systems | typeof links;
export type KindName = Family | Rows[number][1][number];

export interface Kind {
  /** The names for which `isKind` is true. */
  kindNames: readonly KindName[];
  record: RecordClass;
  /** Text keys of its names. */
  name: string;
  short?: string;
  icon?: string;
  circuit?: string;
}

/** Fallback kinds of objects whose exact type is unknown: by family, or "none" for an unknown code. */
const fallbackKinds = {
  device: { kindNames: ['device'], record: DeviceRecord, name: 'Qelvo Device' },
  programme: { kindNames: ['programme'], record: ProgrammeRecord, name: 'QelvoObject' },
  system: { kindNames: ['system'], record: SystemRecord, name: 'QelvoObject' },
  link: { kindNames: ['link'], record: LinkRecord, name: 'QelvoObject' },
  none: { kindNames: [], record: ObjectRecord, name: 'QelvoObject' },
} as const satisfies Record<Family | 'none', Kind>;

const byCode = new Map<number, Kind & { family: Family }>();
for (const [family, rows] of [
  ['device', devices],
  ['programme', programmes],
  ['system', systems],
  ['link', links],
] as const)
  for (const [codes, kindNames, record, name, more] of rows as readonly Row[])
    for (const code of codes) {
      const icon = family === 'device' || family === 'system' ? `equp/icon_equip_${code}` : undefined;
      byCode.set(code, { family, kindNames: [...(kindNames as KindName[]), family], record, name, icon, ...more });
    }

/** The kinds of the old cabinet's objects, by type code. */
export const kinds: ReadonlyMap<number, Kind> = byCode;

interface WithJson {
  readonly json: ReadonlyJsonMap;
}

/** The first integer at one of the paths. */
export function kindCodeOf({ json }: WithJson, ...places: string[]): number | undefined {
  for (const place of places.length ? places : ['cloud_type', 'type']) {
    const code = readJsonPath(place.split('.'), json, 'integer');
    if (code !== undefined) return code;
  }
  return undefined;
}

/** Type codes by the end of the serial number, the only sign of the model that some older controllers have. */
const codesBySerialEnding: Readonly<Record<string, number>> = { VR0: 14726, VK4: 14725, VK3: 14723 };

export function kindOf(object: WithJson): Kind {
  const code = kindCodeOf(object, 'cloud_type', 'info.type.type');
  if (code === undefined) return kindByFamily(object);
  if (code === unknownSystem) return kindBySerialNumber(object) ?? byCode.get(code)!;
  return byCode.get(code) ?? fallbackKinds.none;
}

/** The kind of an object without an exact type: its "type" tells no more than the family, or the kind of link. */
function kindByFamily(object: WithJson): Kind {
  const { type } = object.json;
  if (type === 'wifi') return byCode.get(wifiLink)!;
  if (type === 'gsm') return byCode.get(gsmLink)!;
  const family = byCode.get(kindCodeOf(object, 'type') ?? 0)?.family ?? 'none';
  const exactKind = family === 'system' ? kindBySerialNumber(object) : undefined;
  return exactKind ?? fallbackKinds[family];
}

function kindBySerialNumber({ json }: WithJson): Kind | undefined {
  const { system_ident: ident } = json;
  if (typeof ident !== 'string' || ident.length !== 12) return undefined;
  return byCode.get(codesBySerialEnding[ident.slice(-3)] ?? 0);
}

export function isKind(object: WithJson, name: KindName): boolean {
  return kindOf(object).kindNames.includes(name);
}

/** Whether a heating programme regulates a room rather than the water of a circuit. */
export const isRoomProgramme = (programme: WithJson): boolean => kindCodeOf(programme) === roomProgramme;

/** Whether it is a universal contact sensor, whose states have colours of the user's choice. */
export const isUniversalSensor = (sensor: WithJson): boolean => universalSensors.includes(kindCodeOf(sensor) ?? 0);

export const isCircuitsProgramme = (programme: WithJson): boolean => kindCodeOf(programme) === circuitsProgramme;

export function kindName(object: WithJson, isShort = false): string {
  const { name, short = name } = kindOf(object);
  return translate(isShort ? short : name);
}

/** The type code that stands for "no device to control". */
export const noDeviceType = 254;

export function objectIcon(object: ObjectRecord): string | undefined {
  const code = kindCodeOf(object);
  if (code === noDeviceType) return 'close';
  if (!code) return object.name === 'Каскад' ? 'assets/icons/prog/icon_prog_multi_heating.svg' : 'qci-cube';
  const icon = byCode.get(code)?.icon;
  return icon && `assets/icons/${icon}.svg`;
}

export function circuitIcon(circuit: WithJson): string {
  return `assets/icons/${kindOf(circuit).circuit ?? 'equp/icon_prog_32778'}.svg`;
}
