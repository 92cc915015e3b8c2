import { text } from '../source';
import { stateCodes } from '../states';
import { valueGraph } from './charts';
import { alarmLimits, general, number, section } from './sections';
import { deviceService } from './service';

/**
 * An input with a unit and scale set by the user: the readings at 4 and 20 mA, or at the minimum and maximum voltage.
 */
export const scaledInput = (ends: { low: ReturnType<typeof text>; high: ReturnType<typeof text> }) => ({
  value: { unit: '', precision: 2, customUnit: true },
  statusesWithValue: [stateCodes.norm, stateCodes.alarm],
  graph: valueGraph(text('analogInput.value', 'Показание', 'Reading'), '', 2, { unitPath: 'customization.unit' }),
  settings: [
    section('general', general, [
      {
        id: 'unit',
        kind: 'text',
        path: 'customization.unit',
        caption: text('settings.list.unit', 'Единица измерения', 'Unit'),
      },
      number('low', 'settings.measurements.4', ends.low, '', [-100000, 100000, 0.01]),
      number('high', 'settings.measurements.20', ends.high, '', [-100000, 100000, 0.01]),
    ]),
    alarmLimits('', [-100000, 100000, 0.01]),
  ],
  service: deviceService,
});

export const currentEnds = {
  low: text('settings.list.readingsAt4mA', 'Показание при 4 мА', 'Reading at 4 mA'),
  high: text('settings.list.readingsAt20mA', 'Показание при 20 мА', 'Reading at 20 mA'),
};

export const voltageEnds = {
  low: text('settings.readingAtMinVoltage', 'Показание при наименьшем напряжении', 'Reading at the lowest voltage'),
  high: text('settings.readingAtMaxVoltage', 'Показание при наибольшем напряжении', 'Reading at the highest voltage'),
};
