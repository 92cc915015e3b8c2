import { stateCodes } from '../states';
import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deviceService } from './service';

/** A block, which contains other devices. */
export const block = {
  widget: { kind: 'discrete', active: [stateCodes.malfunction] },
  nameControl,
  children: true,
  tree: true,
  graph: stateGraph,
  service: deviceService,
};
