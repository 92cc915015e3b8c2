import { measured, objectState } from '../shared/charts';
import { nameControl, notifications, number, section, toggle } from '../shared/sections';
import { deviceService } from '../shared/service';
import { size, sparklineTile } from '../shared/tiles';
import { units } from '../shared/units';
import { family, text } from '../source';
import { stateCodes } from '../states';

const power = text('overview.power', 'Мощность', 'Power');
const totalPower = text('overview.powerTotal', 'Общая мощность', 'Total power');
const voltage = text('overview.voltage', 'Напряжение', 'Voltage');
const phaseNames = {
  a: text('overview.phaseA', 'Фаза A', 'Phase A'),
  b: text('overview.phaseB', 'Фаза B', 'Phase B'),
  c: text('overview.phaseC', 'Фаза C', 'Phase C'),
};
const powerColors = { a: 'red', b: 'green', c: 'blue' };
/** Others than those of the power, since both can share a plot. */
const voltageColors = { a: 'brown', b: 'lilac', c: 'lightBlue' };

type Phase = keyof typeof phaseNames;

/** Lines 2 to 4 hold the power of the phases, 5 to 7 their voltage, 8 the total power. */
const graph = (phases: readonly Phase[]) => ({
  bands: [{ caption: objectState, line: 1 }],
  panels: [
    {
      caption: power,
      unit: units.kilowatt,
      precision: 2,
      series: [
        ...phases.map((phase, index) =>
          measured({ line: 2 + index, caption: phaseNames[phase], color: powerColors[phase] }),
        ),
        ...(phases.length > 1 ? [measured({ line: 8, caption: totalPower, color: 'black' })] : []),
      ],
    },
    {
      caption: voltage,
      unit: units.volt,
      precision: 1,
      series: phases.map((phase, index) =>
        measured({ line: 5 + index, caption: phaseNames[phase], color: voltageColors[phase] }),
      ),
    },
  ],
});

const phaseConfig = (phases: readonly Phase[]) => ({
  widget: { kind: 'energy', unit: units.kilowattHour, phases: phases.length },
  graph: graph(phases),
});

const presets = (line: number) => [
  { preset: 1, size: size.small },
  { preset: 2, size: size.wide },
  { preset: 3, size: size.large },
  { preset: 4, size: size.large },
  sparklineTile(5, size.large, line),
];

export default family({
  code: 0x1018,
  class: 'meter',
  name: {
    singular: text('meter.name', 'Счётчик электроэнергии', 'Electricity meter'),
    plural: text('meter.plural', 'Счётчики электроэнергии', 'Electricity meters'),
  },
  icon: 'electricity-meter-1-phase',
  config: {
    value: { unit: units.kilowattHour, precision: 2 },
    statusesWithValue: [stateCodes.connected, stateCodes.norm, stateCodes.alarm],
    nameControl,
    metrics: [
      { path: 'dashboard.total_power', caption: totalPower, unit: units.kilowatt, precision: 2 },
      {
        path: 'dashboard.month_expense',
        caption: text('overview.monthExpense', 'За месяц', 'This month'),
        unit: units.kilowattHour,
        precision: 1,
      },
    ],
    settings: [
      section('notifications', notifications, [
        toggle(
          'monthly',
          'settings.notifications.monthly.enabled',
          text('meter.monthly', 'Сообщать о превышении за месяц', 'Notify when a month exceeds its limit'),
        ),
        number(
          'monthly-max',
          'settings.notifications.monthly.max',
          text('meter.monthlyMax', 'Предел на месяц', 'Limit for a month'),
          units.kilowattHour,
          [1, 100000, 1],
          { fallback: 300, visibleWhen: { path: 'settings.notifications.monthly.enabled', equals: true } },
        ),
      ]),
      section('tariffs', text('meter.cost', 'Стоимость энергии', 'Cost of energy'), [
        {
          id: 'tariffs',
          kind: 'tariffs',
          caption: text('meter.tariffs', 'Тарифы', 'Tariffs'),
          description: text(
            'meter.tariffsHint',
            'Весь период считается по этим ценам, даже если раньше они были другими',
            'The whole period is calculated at these prices, even if they were different before',
          ),
        },
      ]),
    ],
    service: deviceService,
  },
  types: [
    {
      model: '001',
      variant: text('1 фаза', '1 фаза', '(single-phase)'),
      config: phaseConfig(['a']),
      presets: presets(2),
      lines: '003 005',
    },
    {
      model: '002',
      variant: text('3 фазы', '3 фазы', '(three-phase)'),
      icon: 'electricity-meter-3-phase',
      config: phaseConfig(['a', 'b', 'c']),
      presets: presets(8),
      lines: '004 006',
    },
  ],
});
