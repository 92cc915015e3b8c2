import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deviceService } from './service';
import { switchTo } from './switches';

/** The config of a device with a switch. `onStatuses` are the states that mean "on", as for `switchTo`. */
export const actuator = (...onStatuses: readonly number[]) => ({
  widget: { kind: 'relay', active: onStatuses },
  switch: switchTo(onStatuses),
  nameControl,
  graph: stateGraph,
  service: deviceService,
});
