import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deviceService } from './service';
import { switchTo } from './switches';

/** The config of a device with a switch. `on` is the state that means "on". */
export const actuator = (on: number) => ({
  widget: { kind: 'relay', active: [on] },
  switch: switchTo(on),
  nameControl,
  graph: stateGraph,
  service: deviceService,
});
