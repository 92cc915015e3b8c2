import type { SourceMap } from '../source';
import { text } from '../source';
import { measured, objectState } from './charts';
import { nameControl } from './sections';
import { deleteAdded } from './service';
import { size, sparklineTile } from './tiles';
import { units } from './units';

/**
 * The lines in the history of a heating module. For those in sparklines, tiles also know the path of the current value.
 */
const lines = {
  outside: [2, text('overview.outside', 'На улице', 'Outside'), 'green'],
  dhw: [3, text('app.dhwShort', 'ГВС', 'Hot water'), 'lightBlue'],
  supply: [4, text('app.buderusSupply', 'Подача', 'Supply'), 'red'],
  return: [5, text('app.buderusReturn', 'Обратка', 'Return'), 'blue'],
  room: [14, text('app.buderusRoom', 'Помещение', 'Room'), 'brown'],
} as const;

type Line = keyof typeof lines;

/** A module of a Buderus heating controller, with the temperatures that it measures. */
export const buderusModule = (temperatures: readonly Line[], more: SourceMap = {}) => ({
  config: {
    buderus: true,
    extraErrors: true,
    widget: { kind: 'buderus' },
    nameControl,
    graph: {
      bands: [{ caption: objectState, line: 1 }],
      panels: temperatures.length
        ? [
            {
              caption: text('temperature.value', 'Температура', 'Temperature'),
              unit: units.celsius,
              precision: 1,
              series: temperatures.map((name, index) => {
                const [line, caption, color] = lines[name];
                return measured({ line, caption, ...(index > 0 && { color }) });
              }),
            },
          ]
        : [],
    },
    service: [deleteAdded],
    ...more,
  },
  presets: [
    { preset: 1, size: size.small },
    temperatures[0] === 'outside' ? sparklineTile(2, size.wide, lines.outside[0]) : { preset: 2, size: size.wide },
    temperatures[0] ? sparklineTile(3, size.large, lines[temperatures[0]][0]) : { preset: 3, size: size.large },
  ],
});
