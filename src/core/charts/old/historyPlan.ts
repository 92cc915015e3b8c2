import { readJsonPath } from '../../json/read';
import { circuitKind } from '../../model/old/circuits';
import { programmeVariant } from '../../model/old/heatingProgramme';
import { isKind, universalSensors } from '../../model/old/kinds';
import {
  customContactInput,
  DiscreteSensorRecord,
  firstContactInput,
  stateNamesIn,
} from '../../model/old/records/devices';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { linkedRecord } from '../../model/old/records/parse';
import { configColour, sensorColour } from '../../model/old/stateColours';
import type { ObjectHolder } from '../../objects/old/objectHolder';
import { airChannel, channelOf } from '../../objects/old/relatedRecords';
import { translate } from '../../texts/translate';
import * as tables from './lineTables';
import type { HistoryLine, LineTable } from './lineTables';

/** The lines of an object's history, and how they are requested. */
export interface HistoryPlan {
  /** Charts that the cloud keeps ready, or raw samples. */
  source: 'stored' | 'samples';
  /** The time between two refreshes, in milliseconds. */
  refreshInterval: number;
  isSmall: boolean;
  /** Whether lines that are in no table are shown too. */
  hasUnlistedLines: boolean;
  /** Whether there is only one line, whose number may be anything, or missing. */
  hasOneLine: boolean;
  /** The ends of the main scale, if they don't follow the values. */
  low?: number;
  high?: number;
  /** The lines of each object, in the order of the legend. */
  tables: ReadonlyMap<number, LineTable>;
}

const storedCharts = {
  source: 'stored',
  refreshInterval: 10_000,
  isSmall: false,
  hasUnlistedLines: false,
  hasOneLine: false,
} as const;
const rawSamples = { ...storedCharts, source: 'samples', refreshInterval: 30_000 } as const;
const smallCard = { ...storedCharts, refreshInterval: 30_000, isSmall: true } as const;

export function historyPlan(holder: ObjectHolder, meter?: 'energy' | 'power'): HistoryPlan {
  const { record } = holder;
  const { id } = record;
  const is = (kind: Parameters<typeof isKind>[1]) => isKind(record, kind);
  const storedPlan = (table: LineTable) => ({ ...storedCharts, tables: new Map([[id, table]]) });
  const sampledPlan = (line: HistoryLine) => ({ ...rawSamples, tables: new Map([[id, new Map([[1, line]])]]) });

  const signalPlan = (name: 'GSM' | 'Wi-Fi') => ({
    ...sampledPlan(tables.signalLine(name)),
    hasOneLine: true,
    low: 0,
    high: 100,
  });

  if (is('heating')) return programmePlan(holder);
  if (is('boilerAdapter')) return storedPlan(tables.boilerLines());
  if (is('mixer')) return storedPlan(tables.mixerLines());
  if (is('mixingUnit')) return storedPlan(tables.mixingUnitLines());
  if (is('pwmAdapter')) return storedPlan(tables.pwmLines());
  if (is('voltageAdapter')) return storedPlan(tables.voltageLines());
  if (is('counter')) return { ...storedPlan(tables.meterLines(meter ?? 'energy')), low: 0 };
  if (is('modbusThermostat')) return { ...storedCharts, tables: channelTables(holder) };
  const quantity = quantityOf(record);
  if (quantity !== undefined) return storedPlan(tables.readingLine(quantity));
  if (is('measuringBlock')) return sampledPlan(contactLine(record));
  if (record instanceof DiscreteSensorRecord) return sampledPlan(sensorLine(record));
  if (is('actuator')) return sampledPlan(tables.outputLine(record.name));
  if (is('gsmLink') || is('gsmModule')) return signalPlan('GSM');
  if (is('wifiLink') || is('wifiModule')) return signalPlan('Wi-Fi');
  return { ...smallCard, hasUnlistedLines: true, tables: new Map([[id, new Map()]]) };
}

/** The name of a sensor's only line; undefined for other objects. */
function quantityOf(record: ObjectRecord): string | undefined {
  const read = (path: string) => readJsonPath(path.split('.'), record.json, 'text');
  if (isKind(record, 'humiditySensor')) return translate('Humidity');
  if (isKind(record, 'temperatureSensor') || isKind(record, 'thermostat')) return translate('Temperature');
  if (isKind(record, 'batterySensor')) return translate('AKB');
  if (isKind(record, 'carbonMonoxideSensor')) return translate('CO');
  if (isKind(record, 'analogSensor')) return read('config.unit') || '%';
  if (isKind(record, 'measuringBlock') && inputTypeOf(record) < firstContactInput)
    return read('config.remap.units') ?? '';
  return undefined;
}

const inputTypeOf = ({ json }: ObjectRecord) => readJsonPath(['info', 'type', 'system_type'], json, 'integer') ?? -1;

const green = '#0BC40B';
const red = '#FF0000';
/** The state codes that mean no alarm. */
const normalCodes = [0, 5, 8, 11, 12, 13, 30];
const normalContactCodes = [...normalCodes, 9];
/** The state codes for which a contact has the second of its names, or a sensor that of its normal state. */
const secondStateCodes = [5, 30, 88];
const secondCustomStateCodes = [...secondStateCodes, 9];
const normalStateCodes = [5, 8, 30];

function contactLine(record: ObjectRecord): HistoryLine {
  const [firstName = '', secondName = ''] = stateNamesIn(record) ?? [];
  if (inputTypeOf(record) !== customContactInput)
    return tables.contactLine(record.name, (code) => ({
      text: secondStateCodes.includes(code) ? secondName : firstName,
      colour: normalContactCodes.includes(code) ? green : red,
    }));
  const firstState = { text: firstName, colour: configColour(record, 'cnx') };
  const secondState = { text: secondName, colour: configColour(record, 'brk') };
  return tables.contactLine(record.name, (code) => (secondCustomStateCodes.includes(code) ? secondState : firstState));
}

function sensorLine(record: DiscreteSensorRecord): HistoryLine {
  const [alarmName = '', normalName = ''] = record.stateNames;
  const hasColours = universalSensors.includes(record.type ?? 0);
  const normalColour = hasColours ? sensorColour(record, 'cnx') : green;
  const alarmColour = hasColours ? sensorColour(record, 'brk') : red;
  return tables.contactLine(record.name, (code) => ({
    text: normalStateCodes.includes(code) ? normalName : alarmName,
    colour: normalCodes.includes(code) ? normalColour : alarmColour,
  }));
}

/** The air's channel also shows the floor's lines. */
function channelTables(holder: ObjectHolder): Map<number, LineTable> {
  const [air, floor] = holder.channels;
  if (channelOf(holder.record) !== airChannel) return new Map([[holder.id, tables.floorLine()]]);
  const airTable: [number, LineTable] = [holder.id, tables.readingLine(translate('Воздух'))];
  return new Map(floor && air === holder ? [airTable, [floor.id, tables.floorLine()]] : [airTable]);
}

function programmePlan(holder: ObjectHolder): HistoryPlan {
  const { record } = holder;
  const variant = programmeVariant(record);
  const heater = linkedRecord(record, 'config', 'boil_device');
  if (variant === 'classic') return classicPlan(record, holder.boiler?.record ?? heater);
  if (variant === 'global') return { ...smallCard, tables: new Map([[record.id, tables.groupLines()]]) };

  const hasCoolant = readJsonPath(['state', 'agent_value'], record.json, 'number') !== undefined;
  const isBoiler = variant === 'thermostat' && !!heater && isKind(heater, 'boilerAdapter');
  const ownLines = tables.circuitLines(circuitKind(record) === 'direct');
  if (variant === 'circuit' ? hasCoolant : isBoiler) ownLines.delete(tables.circuitCoolantLine);
  const tablesById = new Map<number, LineTable>([[record.id, ownLines]]);
  if (heater && isBoiler) {
    const { boilerCoolantLine, boilerErrorLine } = tables;
    const shownLines = hasCoolant ? [boilerErrorLine] : [boilerCoolantLine, boilerErrorLine];
    tablesById.set(heater.id, pick(tables.boilerLines(), shownLines));
  }
  if (heater && isKind(heater, 'mixer'))
    tablesById.set(heater.id, pick(tables.mixerLines(), [tables.mixerTemperatureLine]));
  return { ...storedCharts, tables: tablesById };
}

const pick = (table: LineTable, lineNumbers: readonly number[]): LineTable =>
  new Map([...table].filter(([index]) => lineNumbers.includes(index)));

/** An older heating programme shows its boiler or relay, the thermometers and its own setpoint. */
function classicPlan(record: ObjectRecord, heater?: ObjectRecord): HistoryPlan {
  const tablesById = new Map<number, LineTable>();
  const add = (object: ObjectRecord | undefined, table: LineTable) =>
    object && object.id >= 0 && tablesById.set(object.id, table);
  const isInverted = readJsonPath(['config', 'flags', 'inversion_of_control'], record.json, 'boolean') ?? false;
  const isBoiler = !!heater && isKind(heater, 'boilerAdapter');
  if (isBoiler) add(heater, tables.heaterLines());
  else if (heater && isKind(heater, 'actuator')) add(heater, new Map([[1, tables.flameLine(isInverted)]]));
  add(linkedRecord(record, 'config', 'sensor_temperature'), tables.plainLine(translate('Room'), '#34C759'));
  if (isBoiler)
    add(linkedRecord(heater, 'config', 'sensor_environment'), tables.plainLine(translate('Environment'), '#007AFF'));
  add(record, tables.plainLine(translate('Set point'), '#FF9500'));
  return { ...rawSamples, tables: tablesById };
}
