import { isJsonMap, type JsonMap } from '../../../json/json';
import { entriesInOrder } from '../../../json/order';
import { readJsonPath } from '../../../json/read';
import { decodeCharacters } from '../../../texts/characters';
import { translate } from '../../../texts/translate';
import { either, integer, number, numberUnless, ObjectRecord, text, withFields } from './objectRecord';

/** State codes of devices, and of outputs in particular. */
export const deviceStates = { pulse: 2, off: 30, on: 31, error: 254, offline: 255 };
/** The groups of interfaces by which devices are connected: the controller's terminals, its bus, or radio. */
export const interfaceGroups = { terminals: 0, wired: 1, radio: 2 };
/** The controller's terminals for discrete sensors. */
export const discretePort = 3;

const reportedState = either(integer('state.state.val'), integer('state.state.code'));

export class DeviceRecord extends withFields(ObjectRecord, {
  ident: either(text('info.ident'), text('ident')),
  /** Quality of the battery or power supply, from 1 to 4. */
  powerQuality: integer('state.power.quality'),
  stateCode: either(reportedState, integer('lk.state')),
  isConnected: (json) => reportedState(json) !== deviceStates.offline,
  value: number('state.value.val'),
  /** One of `interfaceGroups`. */
  interfaceGroup: integer('info.iface.group'),
  /** The terminal or type of radio within the group. */
  port: integer('info.iface.port'),
  address: integer('info.addr'),
  channelIndex: integer('info.channel_index'),
}) {
  /** Whether the user connected it: to the bus, by radio or to a discrete input. */
  get isAttached(): boolean {
    const { wired, radio } = interfaceGroups;
    return this.interfaceGroup === wired || this.interfaceGroup === radio || this.port === discretePort;
  }
}

/** A sensor with alarm limits. Delays are in seconds. The correction is added to the measured value. */
export class AnalogSensorRecord extends withFields(DeviceRecord, {
  lowerLimit: number('config.pm_min'),
  upperLimit: number('config.pm_max'),
  alarmDelay: integer('config.pm_delay_alarm'),
  normalDelay: integer('config.pm_delay_norm'),
  correction: number('config.correction'),
}) {}

/** Temperature, humidity and battery sensors always have a correction. */
export class CorrectedSensorRecord extends withFields(AnalogSensorRecord, {
  correction: (json) => number('config.correction')(json) ?? 0,
}) {}

/** Sensors whose normal state is "present": mains power or a closed contact. */
const normallyPresent = [417, 737, 738];

/** The user's names for the first and second state of a sensor, if there are any. */
export const stateNamesIn = ({ json }: ObjectRecord): string[] | undefined =>
  readJsonPath(['config', 'state_name'], json, 'texts')?.map(decodeCharacters);

export class DiscreteSensorRecord extends withFields(DeviceRecord, {
  type: either(integer('cloud_type'), integer('info.type.type')),
  alarmDelay: integer('config.pm_delay_alarm'),
  normalDelay: integer('config.pm_delay_norm'),
  baseType: integer('info.type.base'),
}) {
  /** The names of the alarm state and the normal state. */
  get stateNames(): string[] {
    const unnamed = [translate('Yes'), translate('No')];
    if (normallyPresent.includes(this.type ?? 0)) unnamed.reverse();
    return stateNamesIn(this) ?? unnamed;
  }
}

/** Measuring ranges of a measuring block's inputs, by input type. */
export const inputRanges: Readonly<Record<number, readonly [min: number, max: number]>> = {
  1001: [4, 20],
  1002: [0, 5],
  1003: [0, 20],
  1004: [0, 2500],
  1005: [25, 2000],
  2001: [-50, 200],
  2002: [-180, 200],
  2003: [-200, 850],
  2004: [-60, 180],
  2005: [-200, 800],
  2006: [-200, 1200],
  2007: [-200, 1300],
  2008: [-200, 1360],
  2009: [-50, 1768],
  2010: [250, 1820],
  2011: [0, 2500],
  2012: [0, 1800],
  2013: [-200, 400],
  2014: [0, 1000],
  2015: [-39, 105],
  2016: [-47, 110],
  2017: [-47, 125],
};

/** The first input type of a measuring block that is a contact. Lower ones measure. */
export const firstContactInput = 3000;
/** The type of contacts whose states have the user's names and colours. */
export const customContactInput = 3001;

export class MeasuringBlockRecord extends withFields(DeviceRecord, {
  inputType: integer('info.type.system_type'),
}) {
  get inputRange(): readonly [min: number, max: number] {
    return inputRanges[this.inputType ?? 0] ?? [-50, 100];
  }
}

/** A switched output. The block link identifies what controls it. */
export class ActuatorRecord extends withFields(DeviceRecord, {
  blockLinkIndex: integer('state.block_link.index'),
  blockLinkType: integer('state.block_link.type'),
}) {}

export class BoilerAdapterRecord extends withFields(DeviceRecord, {
  crashTemperature: number('config.crash_temperature'),
  pressureMin: number('config.press_min'),
  pressureMax: number('config.press_max'),
  curveNumber: integer('config.pza_curve_number'),
  relayMode: integer('config.relay_mode'),
  weatherCurve: integer('config.pza'),
  auxSensor: integer('config.aux_sensor'),
  flame: integer('config.flame'),
  channel1MinTemperature: number('config.channel_1_min_temperature'),
  channel1MaxTemperature: number('config.channel_1_max_temperature'),
  hotWaterMinTemperature: number('config.heat_water_min_temperature'),
  hotWaterMaxTemperature: number('config.heat_water_max_temperature'),
  hotWater: integer('config.heat_water'),
  hotWaterSetpoint: number('config.set_heat_water_temperature'),
  channel1Status: integer('config.channel_1_status'),
  channel2Status: integer('config.channel_2_status'),
  bypassMode: integer('config.bypass_mode'),
  coolantTemperature: numberUnless('state.coolant_temperature', 32767),
  pressure: numberUnless('state.pressure', 255),
  hotWaterFlow: numberUnless('state.hot_water_supply_expense', 255),
  hotWaterTemperature: numberUnless('state.hot_water_supply_temperature', 32767),
  errorStatus: integer('error_description.status'),
  errorCode: text('error_description.code'),
  errorDetails: text('error_description.details'),
  errorNotes: (json) => readJsonPath(['error_description', 'common'], json, 'texts') ?? [],
  allowedModels: readModels,
}) {}

/** The boilers that an adapter can control, by model number. */
function readModels({ allowed_boiler_models: models }: JsonMap): ReadonlyMap<number, string> {
  const entries = isJsonMap(models) ? entriesInOrder(models) : [];
  return new Map(
    entries.flatMap(([key, name]) => (/^\d+$/.test(key) && typeof name === 'string' ? [[Number(key), name]] : [])),
  );
}
