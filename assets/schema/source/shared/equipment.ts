import { type SourceMap, type Text, text } from '../source';
import { families } from './families';
import { section, toggle } from './sections';

const sensorTypes = [families.temperature, families.radioThermostat, families.wallThermostat];
const relays = [families.relay, families.socket];

export const temperatureSensor = (id: string, path: string, caption: Text) => ({
  id,
  kind: 'object',
  path,
  caption,
  types: sensorTypes,
});

const sensor = (name: string, caption: Text) =>
  temperatureSensor(`${name}-sensor`, `settings.temperature_sensors.${name}.main`, caption);

export const airSensor = sensor('air', text('heating.airSensor', 'Датчик в помещении', 'Room sensor'));
export const coolantSensor = sensor('coolant', text('heating.coolantSensor', 'Датчик теплоносителя', 'Coolant sensor'));
export const tankSensor = sensor('dhw', text('heating.tankSensor', 'Датчик в бойлере', 'Tank sensor'));

const deviceChoice = (name: string, caption: Text, types: readonly number[]) => ({
  id: `${name}-device`,
  kind: 'object',
  path: `settings.${name}_device.id`,
  caption,
  types,
  onlyUnblocked: true,
  presetField: `${name}_device`,
});

export const mixerDevice = deviceChoice('mixer', text('mixingCircuit.mixerDevice', 'Смеситель', 'Mixing valve'), [
  families.mixer,
]);

/** The settings of a device that a circuit switches. Relays can be inverted. */
const switchedDevice = (name: string, caption: Text, inverted: Text, types: readonly number[]): SourceMap[] => [
  deviceChoice(name, caption, types),
  toggle(`${name}-inversion`, `settings.${name}_device.inversion`, inverted, {
    visibleIf: [{ path: `settings.${name}_device.id`, objectClass: relays }],
  }),
];

export const boilerDevice = switchedDevice(
  'boiler',
  text('heating.boilerDevice', 'Котёл', 'Boiler'),
  text('heating.boilerInversion', 'Котёл работает, когда реле выключено', 'The boiler runs while the relay is off'),
  [families.boiler, ...relays],
);

export const pumpDevice = (caption = text('heating.pumpDevice', 'Насос', 'Pump')) =>
  switchedDevice(
    'pump',
    caption,
    text('heating.pumpInversion', 'Насос работает, когда реле выключено', 'The pump runs while the relay is off'),
    relays,
  );

/** The devices that a circuit switches, and its sensors. */
export const equipment = (devices: readonly SourceMap[], sensors: readonly SourceMap[]) =>
  section('equipment', text('heating.equipment', 'Оборудование', 'Equipment'), devices, sensors);
