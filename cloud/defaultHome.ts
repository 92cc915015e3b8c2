import { sampleObject } from '../src/core/catalog/samples/sampleObject';
import type { JsonMap } from '../src/core/json/json';
import { readJsonPath } from '../src/core/json/read';
import { setJsonAtPath } from '../src/core/json/write';
import { catalog } from './catalog';
import { states } from './codes';
import { addFactorySettings } from './factorySettings';
import { house, houseHeating } from './sampleIds';

const alarmLimits = (min: number, max: number): JsonMap => ({ 'settings.notifications': { min, max } });

/**
 * Creates an object from the catalog's sample.
 * @param overrides values that differ from it, by dotted path
 */
export function makeObject(id: number, type: number, name: string, systemId: number, overrides: JsonMap = {}): JsonMap {
  const object: JsonMap = {
    settings: {},
    power: null,
    serial_number: null,
    store: null,
    parent_id: systemId === id ? null : systemId,
    ...sampleObject(type, catalog),
    id,
    name,
    system_id: systemId,
    connection: { port: 1, address: id % 100, channel: 1 },
  };
  if (readJsonPath(['dashboard', 'children'], object, 'list')) setJsonAtPath(object, ['dashboard', 'children'], []);
  addFactorySettings(object);
  for (const [path, value] of Object.entries(overrides)) setJsonAtPath(object, path.split('.'), value);
  return object;
}

/** The objects of a new home: three controllers, the devices on them, and a heating programme with its circuits. */
export function sampleObjects(): JsonMap[] {
  let order = 0;
  const object = (id: number, type: number, name: string, systemId: number, overrides?: JsonMap): JsonMap => ({
    ...makeObject(id, type, name, systemId, overrides),
    order: order++,
  });
  const controller = (id: number, name: string, overrides?: JsonMap) =>
    object(id, 0x1001006, name, id, {
      serial_number: `QC40-${String(id).padStart(6, '0')}`,
      connection: { port: 12, address: 3 },
      ...overrides,
    });
  const circuit = (id: number, type: number, name: string, overrides?: JsonMap) =>
    object(id, type, name, house, {
      parent_id: houseHeating,
      'settings.temperature_sensors.outside': { main: 27, reserve: null },
      ...overrides,
    });

  return [
    controller(house, 'House', {
      'settings.users.0': { name: 'Ann', phone: '+79001234567', notifications: { voice: true, sms: true } },
      'settings.network.gsm': { phone: '+79007654321', balance_request: '*100#', pin: '' },
      'settings.location': { latitude: 55.7558, longitude: 37.6173 },
    }),
    object(33, 0x100c001, 'Living room', house, {
      state: { status: states.normal, value: 21.4 },
      favorite: true,
      ...alarmLimits(5, 35),
    }),
    object(518, 0x100c001, 'Bedroom', house, { state: { status: states.normal, value: 19.8 }, ...alarmLimits(5, 35) }),
    object(27, 0x100c002, 'Outdoors', house, {
      state: { status: states.normal, value: -3.5 },
      ...alarmLimits(-30, 35),
    }),
    object(301, 0x100d001, 'Bathroom humidity', house, {
      state: { status: states.normal, value: 54 },
      ...alarmLimits(20, 75),
    }),
    object(304, 0x100b001, 'Heating pressure', house, { state: { status: states.normal, value: 2.1 } }),
    object(44, 0x1003001, 'Leak under the sink', house),
    object(45, 0x1005002, 'Front door', house),
    object(231, 0x1008001, 'Gate', house, { state: { status: states.noConnection } }),
    object(602, 0x1014001, 'Garden lights', house, { state: { status: states.off } }),
    object(603, 0x1016001, 'Towel rail', house, { state: { status: states.on } }),
    object(610, 0x1024013, 'Boiler', house, { 'dashboard.boiler': { brand: 1, model: 2 } }),
    object(615, 0x1018002, 'Electricity', house),
    object(620, 0x101a001, 'Floor mixer', house),
    object(630, 0x1029001, 'Guest house heating', house, { dashboard: { connection: { status: 1 }, children: [631] } }),
    object(631, 0x1028002, 'Guest house boiler', house, {
      parent_id: 630,
      dashboard: { supply: { actual: 58, setpoint: 60 }, burner: { state: 1 }, mode: { auto: true, day: true } },
    }),
    object(houseHeating, 0x2006001, 'Heating', house, {
      dashboard: {
        mode: { global: 2, current: 2 },
        children: [652, 641, 647],
        statistic: { active: 2 },
        cascade: { actual: 52.3, setpoint: { value: 55 } },
        sensors: { hydraulic_separator: 50.1 },
      },
    }),
    circuit(652, 0x200a001, 'Radiators'),
    circuit(641, 0x2009001, 'Warm floor', { 'settings.mixer_device.id': 620 }),
    circuit(647, 0x2008001, 'Hot water', {
      'dashboard.actual': 52.4,
      'dashboard.setpoint.value': 55,
      'settings.economy.setpoint.value': 45,
      'settings.standard.setpoint.value': 55,
      'settings.comfort.setpoint.value': 60,
    }),
    object(660, 0x2003001, 'Evening lights', house, { 'settings.devices': [602] }),

    // Offline: its devices keep the last values that they reported.
    controller(97, 'Greenhouse', { state: { status: states.noConnection } }),
    object(91, 0x100c001, 'Beds', 97, { state: { status: states.alarm, value: 4.2 }, ...alarmLimits(5, 35) }),
    object(92, 0x1017001, 'Watering', 97, { state: { status: states.valveClosed } }),

    controller(230, 'Garage'),
  ];
}
