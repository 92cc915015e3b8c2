import { text } from '../source';
import { stateCodes } from '../states';
import { valueGraph } from './charts';
import { families } from './families';
import { alarmLimits, general, nameControl, number, section } from './sections';
import { deviceService } from './service';
import { units } from './units';

/** A thermostat, which measures the room temperature and requests heat. */
export const thermostat = {
  value: { unit: units.celsius, precision: 1 },
  statusesWithValue: [stateCodes.norm, stateCodes.alarm, stateCodes.thermostatRequest],
  widget: { kind: 'analog', unit: units.celsius, active: [stateCodes.alarm] },
  indicators: ['battery', 'lora'],
  nameControl,
  metrics: [
    {
      path: 'dashboard.setpoint.value',
      caption: text('thermostat.setpoint', 'Заданная температура', 'Target temperature'),
      unit: units.celsius,
      precision: 1,
      hideOnNull: true,
    },
  ],
  graph: valueGraph(text('temperature.value', 'Температура', 'Temperature'), units.celsius, 1),
  settings: [
    section('general', general, [
      number(
        'correction',
        'settings.correction',
        text('thermostat.correction', 'Поправка показаний', 'Correction of the reading'),
        units.celsius,
        [-10, 10, 0.1],
        { fallback: 0 },
      ),
      {
        id: 'master',
        kind: 'object',
        path: 'settings.lora.master_id',
        caption: text('thermostat.master', 'Адаптер LoRa', 'LoRa adapter'),
        types: [families.loraAdapter],
      },
    ]),
    alarmLimits(units.celsius, [-50, 125, 0.5]),
  ],
  service: deviceService,
};
