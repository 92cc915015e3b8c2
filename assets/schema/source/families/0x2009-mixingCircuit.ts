import { family, text } from '../source';
import { circuit, circuitTiles, device, equipment, heatRequest, relays, weather } from '../shared/heating';
import { number, section } from '../shared/sections';
import { units } from '../shared/units';

const config = circuit({
  limits: [5, 60, 0.5],
  sections: [
    heatRequest,
    weather,
    section('pid', text('mixingCircuit.pid', 'Регулятор смесителя', 'Mixing valve controller'), [
      number(
        'pid-p',
        'settings.pid.p',
        text('mixingCircuit.pidP', 'Пропорциональная часть', 'Proportional part'),
        '',
        [0, 100, 0.1],
      ),
      number(
        'pid-i',
        'settings.pid.i',
        text('mixingCircuit.pidI', 'Интегральная часть', 'Integral part'),
        '',
        [0, 100, 0.1],
      ),
      number(
        'pid-d',
        'settings.pid.d',
        text('mixingCircuit.pidD', 'Дифференциальная часть', 'Derivative part'),
        '',
        [0, 100, 0.1],
      ),
    ]),
    equipment(
      device('mixer', text('mixingCircuit.mixerDevice', 'Смеситель', 'Mixing valve'), [0x101a000]),
      device('pump', text('heating.pumpDevice', 'Насос', 'Pump'), relays),
    ),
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
