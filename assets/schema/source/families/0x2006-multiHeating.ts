import { measured, objectState } from '../shared/charts';
import { workingMode } from '../shared/heating';
import { nameControl, number, section, toggle } from '../shared/sections';
import { deleteDevice } from '../shared/service';
import { size } from '../shared/tiles';
import { units } from '../shared/units';
import { outsideSensors } from '../shared/weather';
import { family, text } from '../source';

const separator = text('multiHeating.separator', 'Гидрострелка', 'Hydraulic separator');

export default family({
  code: 0x2006,
  class: 'multiHeating',
  name: {
    singular: text('multiHeating.name', 'Многоконтурное отопление', 'Multi-circuit heating'),
    plural: text('multiHeating.plural', 'Многоконтурное отопление', 'Multi-circuit heating'),
  },
  icon: 'program-heating-multi',
  config: {
    widget: { kind: 'multiCircuit' },
    circuits: {},
    tree: true,
    modeSelect: workingMode,
    nameControl,
    metrics: [
      {
        path: 'dashboard.sensors.hydraulic_separator',
        caption: separator,
        unit: units.celsius,
        precision: 1,
        hideOnNull: true,
        cascadeConfigured: true,
      },
      {
        path: 'dashboard.statistic.active',
        caption: text('multiHeating.active', 'Контуров работает', 'Circuits running'),
        precision: 0,
      },
    ],
    graph: {
      bands: [{ caption: objectState, line: 1 }],
      panels: [
        {
          caption: separator,
          unit: units.celsius,
          precision: 1,
          series: [
            measured({ line: 2, caption: separator }),
            { line: 3, caption: text('settings.target', 'Заданная температура', 'Target temperature'), setpoint: true },
          ],
        },
      ],
    },
    settings: [
      section('cascade', text('controllers.object.cascade', 'Каскад котлов', 'Boiler cascade'), [
        toggle(
          'cascade',
          'settings.cascade.enabled',
          text('multiHeating.cascadeUse', 'Каскад работает', 'Cascade working'),
        ),
        {
          id: 'cascade-circuits',
          kind: 'circuits',
          path: 'settings.cascade.circuits',
          field: 'rotation',
          circuitClass: 7,
          orderPath: 'settings.cascade.order',
          actualOrderPath: 'dashboard.cascade.order',
          caption: text('multiHeating.cascadeBoilers', 'Котлы каскада', 'Boilers of the cascade'),
          toggleCaption: text('multiHeating.rotation', 'Участвует в ротации', 'Takes part in rotation'),
        },
        number(
          'cascade-delay',
          'settings.cascade.delay',
          text('multiHeating.cascadeDelay', 'Пауза перед следующим котлом', 'Pause before the next boiler'),
          units.minute,
          [1, 120, 1],
          { fallback: 15 },
        ),
      ]),
      outsideSensors,
    ],
    backups: {},
    service: [deleteDevice],
  },
  presets: [
    { preset: 1, size: size.small },
    { preset: 2, size: size.wide },
    { preset: 3, size: size.large },
  ],
  types: [{ model: '001', lines: '002', generations: { Vudez: '003', Rurid: '004' } }],
});
