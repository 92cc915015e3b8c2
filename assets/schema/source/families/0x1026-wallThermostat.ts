import { objectState, stateLine } from '../shared/charts';
import { thermostat } from '../shared/thermostat';
import { valueTiles } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text } from '../source';

const temperature = text('temperature.value', 'Температура', 'Temperature');
const setpoint = text('thermostat.setpoint', 'Заданная температура', 'Target temperature');

export default family({
  code: 0x1026,
  class: 'wallThermostat',
  name: {
    singular: text('wallThermostat.name', 'Настенный термостат', 'Wall thermostat'),
    plural: text('wallThermostat.plural', 'Настенные термостаты', 'Wall thermostats'),
  },
  icon: 'thermostat',
  config: thermostat,
  presets: valueTiles,
  types: [
    {
      model: '001',
      dashboard: {
        metrics: [
          {
            path: 'dashboard.setpoint.value',
            caption: setpoint,
            unit: units.celsius,
            precision: 1,
            whenEmpty: { text: text('thermostat.noSetpoint', 'Не задана', 'Not set') },
          },
        ],
      },
      graphView: {
        bands: [{ caption: objectState, line: stateLine }],
        panels: [
          {
            caption: temperature,
            unit: units.celsius,
            precision: 1,
            lines: [
              {
                line: 2,
                caption: temperature,
                color: { light: '#2F80D1', dark: '#5AA5EC', state: true },
                corridor: true,
              },
              {
                line: 3,
                caption: setpoint,
                color: { light: '#F08C00', dark: '#FFB04D' },
                style: 'dashed',
                step: true,
                offWhen: { rules: [{ path: 'dashboard.setpoint.value', present: false }] },
              },
            ],
          },
        ],
      },
      lines: '002-004',
    },
  ],
});
