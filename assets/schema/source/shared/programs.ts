import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deleteDevice } from './service';
import { switchTo } from './switches';

/** A programme that is switched on and off; `on` is its state when it is on. */
export const program = (on = 53) => ({
  widget: { kind: 'program', active: [on] },
  switch: switchTo(on, [0, 34, 36]),
  nameControl,
  graph: stateGraph,
  service: [deleteDevice],
});
