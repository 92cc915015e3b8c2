import { airSensor, coolantSensor, equipment, mixerDevice, pumpDevice } from '../shared/equipment';
import { circuit, circuitTiles, coolantSection } from '../shared/heating';
import { heatRequest } from '../shared/heatRequest';
import { number, section } from '../shared/sections';
import { units } from '../shared/units';
import { circuitWeather, sharedSensors, warmPeriod } from '../shared/weather';
import { family, text } from '../source';

const coefficient = (name: string, fallback: number, caption: ReturnType<typeof text>) =>
  number(`pid-${name}`, `settings.pid.${name}`, caption, '', [0, 100, 0.1], { fallback });

const config = circuit({
  limits: [5, 60, 0.5],
  sections: [
    heatRequest,
    ...circuitWeather,
    coolantSection,
    section('pid', text('mixingCircuit.pid', 'ПИД-регулятор смесителя', 'PID controller of the mixing valve'), [
      coefficient('p', 10, text('mixingCircuit.pidP', 'Пропорциональный коэффициент', 'Proportional gain')),
      coefficient('i', 1, text('mixingCircuit.pidI', 'Интегральный коэффициент', 'Integral gain')),
      coefficient('d', 0, text('mixingCircuit.pidD', 'Дифференциальный коэффициент', 'Derivative gain')),
    ]),
    equipment([mixerDevice, ...pumpDevice()], [airSensor, coolantSensor]),
    warmPeriod,
    sharedSensors,
  ],
});

export default family({
  code: 0x2009,
  class: 'mixingCircuit',
  name: {
    singular: text('mixingCircuit.name', 'Смесительный контур', 'Mixing circuit'),
    plural: text('mixingCircuit.plural', 'Смесительные контуры', 'Mixing circuits'),
  },
  icon: 'heating-circuit-mixer',
  config: {
    ...config,
    metrics: [
      ...config.metrics,
      {
        path: 'dashboard.sensors.coolant_mixer',
        caption: text('app.widgetCoolantCaption', 'Подача', 'Supply'),
        unit: units.celsius,
        precision: 1,
        hideOnNull: true,
      },
    ],
  },
  presets: circuitTiles,
  types: [{ model: '001', lines: '002' }],
});
