import { equipment, pumpDevice, tankSensor } from '../shared/equipment';
import { circuit, circuitTiles } from '../shared/heating';
import { heatRequest } from '../shared/heatRequest';
import { number, section, toggle } from '../shared/sections';
import { units } from '../shared/units';
import { sharedSensors } from '../shared/weather';
import { family, text } from '../source';

const isOn = { visibleWhen: { path: 'settings.antilegionella.enabled', equals: true } };

const legionella = section(
  'antilegionella',
  text('dhwCircuit.legionella', 'Защита от легионелл', 'Legionella protection'),
  [
    toggle(
      'antilegionella',
      'settings.antilegionella.enabled',
      text('dhwCircuit.legionellaUse', 'Прогревать бойлер', 'Heat the tank through'),
    ),
    number(
      'antilegionella-setpoint',
      'settings.antilegionella.setpoint',
      text('dhwCircuit.legionellaSetpoint', 'До температуры', 'Up to'),
      units.celsius,
      [60, 80, 1],
      { fallback: 65, ...isOn },
    ),
    {
      id: 'antilegionella-time',
      kind: 'time',
      path: 'settings.antilegionella.time',
      caption: text('dhwCircuit.legionellaTime', 'В какое время', 'At what time'),
      ...isOn,
    },
    {
      id: 'antilegionella-next',
      kind: 'readout',
      path: 'dashboard.antilegionella.next',
      caption: text('dhwCircuit.legionellaNext', 'Следующий прогрев', 'Next time'),
      ...isOn,
    },
  ],
);

export default family({
  code: 0x2008,
  class: 'dhwCircuit',
  name: {
    singular: text('dhwCircuit.name', 'Контур горячей воды', 'Hot water circuit'),
    plural: text('dhwCircuit.plural', 'Контуры горячей воды', 'Hot water circuits'),
  },
  icon: 'heating-circuit-dhw',
  config: circuit({
    limits: [30, 75, 1],
    sections: [
      heatRequest,
      legionella,
      section('priority', text('dhwCircuit.priority', 'Приоритет', 'Priority'), [
        toggle(
          'priority',
          'settings.priority.enabled',
          text('dhwCircuit.priorityUse', 'Сначала греть воду, потом дом', 'Heat the water before the house'),
        ),
      ]),
      equipment(pumpDevice(text('dhwCircuit.pumpDevice', 'Насос загрузки', 'Loading pump')), [tankSensor]),
      sharedSensors,
    ],
  }),
  presets: circuitTiles,
  types: [{ model: '001', lines: '002', generations: { Vudez: '003', Rurid: '004' } }],
});
