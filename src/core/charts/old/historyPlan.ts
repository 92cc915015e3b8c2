import { readJsonPath } from '../../json/read';
import { circuitKind } from '../../model/circuits';
import { programmeVariant } from '../../model/heatingProgramme';
import { isKind } from '../../model/kinds';
import { DiscreteSensorRecord, stateNamesIn } from '../../model/records/devices';
import type { ObjectRecord } from '../../model/records/objectRecord';
import { linkedRecord } from '../../model/records/parse';
import { configColour, sensorColour } from '../../model/stateColours';
import type { ObjectHolder } from '../../objects/objectHolder';
import { translate } from '../../texts/translate';
import * as tables from './lineTables';
import type { HistoryLine, LineTable } from './lineTables';

/** The lines of an object's history, and how they are requested. */
export interface HistoryPlan {
  /** Charts that the cloud keeps ready, or raw samples. */
  source: 'stored' | 'samples';
  /** The time between two refreshes, in milliseconds. */
  pause: number;
  isSmall: boolean;
  /** Whether lines that are in no table are shown too. */
  hasOthers: boolean;
  /** Whether there is only one line, whose number may be anything, or missing. */
  isSingle: boolean;
  /** The ends of the main scale, if they don't follow the values. */
  low?: number;
  high?: number;
  /** The lines of each object, in the order of the legend. */
  tables: ReadonlyMap<number, LineTable>;
}

const stored = { source: 'stored', pause: 10_000, isSmall: false, hasOthers: false, isSingle: false } as const;
const samples = { ...stored, source: 'samples', pause: 30_000 } as const;
const small = { ...stored, pause: 30_000, isSmall: true } as const;

export function historyPlan(holder: ObjectHolder, meter?: 'energy' | 'power'): HistoryPlan {
  const { record } = holder;
  const { id } = record;
  const is = (kind: Parameters<typeof isKind>[1]) => isKind(record, kind);
  const only = (table: LineTable) => ({ ...stored, tables: new Map([[id, table]]) });
  const sampled = (line: HistoryLine) => ({ ...samples, tables: new Map([[id, new Map([[1, line]])]]) });

  const signal = (name: 'GSM' | 'Wi-Fi') => ({
    ...sampled(tables.signalLine(name)),
    isSingle: true,
    low: 0,
    high: 100,
  });

  if (is('heating')) return programmePlan(holder);
  if (is('boilerAdapter')) return only(tables.boilerLines());
  if (is('mixer')) return only(tables.mixerLines());
  if (is('mixingUnit')) return only(tables.mixingUnitLines());
  if (is('pwmAdapter')) return only(tables.pwmLines());
  if (is('voltageAdapter')) return only(tables.voltageLines());
  if (is('counter')) return { ...only(tables.meterLines(meter ?? 'energy')), low: 0 };
  if (is('modbusThermostat')) return { ...stored, tables: channelTables(holder) };
  const quantity = quantityOf(record);
  if (quantity !== undefined) return only(tables.readingLine(quantity));
  if (is('measuringBlock')) return sampled(contactLine(record));
  if (record instanceof DiscreteSensorRecord) return sampled(sensorLine(record));
  if (is('actuator')) return sampled(tables.outputLine(record.name));
  if (is('gsmLink') || is('gsmModule')) return signal('GSM');
  if (is('wifiLink') || is('wifiModule')) return signal('Wi-Fi');
  return { ...small, hasOthers: true, tables: new Map([[id, new Map()]]) };
}

/** The name of a sensor's only line; undefined for other objects. */
function quantityOf(record: ObjectRecord): string | undefined {
  const read = (path: string) => readJsonPath(path.split('.'), record.json, 'text');
  if (isKind(record, 'humiditySensor')) return translate('Humidity');
  if (isKind(record, 'temperatureSensor') || isKind(record, 'thermostat')) return translate('Temperature');
  if (isKind(record, 'batterySensor')) return translate('AKB');
  if (isKind(record, 'carbonMonoxideSensor')) return translate('CO');
  if (isKind(record, 'analogSensor')) return read('config.unit') || '%';
  if (isKind(record, 'measuringBlock') && inputTypeOf(record) < firstContact) return read('config.remap.units') ?? '';
  return undefined;
}

const firstContact = 3000;
const contactWithColours = 3001;
const inputTypeOf = ({ json }: ObjectRecord) => readJsonPath(['info', 'type', 'system_type'], json, 'integer') ?? -1;

const green = '#0BC40B';
const red = '#FF0000';
/** The state codes that mean no alarm. */
const normalCodes = [0, 5, 8, 11, 12, 13, 30];

function contactLine(record: ObjectRecord): HistoryLine {
  const [first = '', second = ''] = stateNamesIn(record) ?? [];
  if (inputTypeOf(record) !== contactWithColours)
    return tables.contactLine(record.name, (code) => ({
      text: [5, 30, 88].includes(code) ? second : first,
      colour: code === 9 || normalCodes.includes(code) ? green : red,
    }));
  const one = { text: first, colour: configColour(record, 'cnx') };
  const other = { text: second, colour: configColour(record, 'brk') };
  return tables.contactLine(record.name, (code) => ([5, 9, 30, 88].includes(code) ? other : one));
}

function sensorLine(record: DiscreteSensorRecord): HistoryLine {
  const [alarm = '', normal = ''] = record.stateNames;
  const [good, bad] = [416, 417].includes(record.type ?? 0)
    ? [sensorColour(record, 'cnx'), sensorColour(record, 'brk')]
    : [green, red];
  return tables.contactLine(record.name, (code) => ({
    text: [5, 8, 30].includes(code) ? normal : alarm,
    colour: normalCodes.includes(code) ? good : bad,
  }));
}

/** The air's channel also shows the floor's lines. */
function channelTables(holder: ObjectHolder): Map<number, LineTable> {
  const [air, floor] = holder.channels;
  const isAir = readJsonPath(['info', 'channel_index'], holder.record.json, 'integer') === 1;
  if (!isAir) return new Map([[holder.id, tables.floorLine()]]);
  const own: [number, LineTable] = [holder.id, tables.readingLine(translate('Воздух'))];
  return new Map(floor && air === holder ? [own, [floor.id, tables.floorLine()]] : [own]);
}

function programmePlan(holder: ObjectHolder): HistoryPlan {
  const { record } = holder;
  const sort = programmeVariant(record);
  const heater = linkedRecord(record, 'config', 'boil_device');
  if (sort === 'classic') return classicPlan(record, holder.boiler?.record ?? heater);
  if (sort === 'global') return { ...small, tables: new Map([[record.id, tables.groupLines()]]) };

  const hasCoolant = readJsonPath(['state', 'agent_value'], record.json, 'number') !== undefined;
  const isBoiler = sort === 'thermostat' && !!heater && isKind(heater, 'boilerAdapter');
  const own = tables.circuitLines(circuitKind(record) === 'direct');
  if (sort === 'circuit' ? hasCoolant : isBoiler) own.delete(7);
  const all = new Map<number, LineTable>([[record.id, own]]);
  if (heater && isBoiler) all.set(heater.id, pick(tables.boilerLines(), hasCoolant ? [9] : [2, 9]));
  if (heater && isKind(heater, 'mixer')) all.set(heater.id, pick(tables.mixerLines(), [5]));
  return { ...stored, tables: all };
}

const pick = (table: LineTable, wanted: readonly number[]): LineTable =>
  new Map([...table].filter(([index]) => wanted.includes(index)));

/** An older heating programme shows its boiler or relay, the thermometers and its own setpoint. */
function classicPlan(record: ObjectRecord, heater?: ObjectRecord): HistoryPlan {
  const all = new Map<number, LineTable>();
  const add = (object: ObjectRecord | undefined, table: LineTable) =>
    object && object.id >= 0 && all.set(object.id, table);
  const isInverted = readJsonPath(['config', 'flags', 'inversion_of_control'], record.json, 'boolean') ?? false;
  const isBoiler = !!heater && isKind(heater, 'boilerAdapter');
  if (isBoiler) add(heater, tables.heaterLines());
  else if (heater && isKind(heater, 'actuator')) add(heater, new Map([[1, tables.flameLine(isInverted)]]));
  add(linkedRecord(record, 'config', 'sensor_temperature'), tables.plainLine(translate('Room'), '#34C759'));
  if (isBoiler)
    add(linkedRecord(heater, 'config', 'sensor_environment'), tables.plainLine(translate('Environment'), '#007AFF'));
  add(record, tables.plainLine(translate('Set point'), '#FF9500'));
  return { ...samples, tables: all };
}
