import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deleteDevice } from './service';
import { switchTo } from './switches';

/** The config of a programme with a switch. `on` is the state that means "on". */
export const program = (on = 53) => ({
  widget: { kind: 'program', active: [on] },
  switch: switchTo(on, [0, 34, 36]),
  nameControl,
  graph: stateGraph,
  service: [deleteDevice],
});
