import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deviceService } from './service';
import { switchTo } from './switches';

/** A device that is switched on and off; `on` is its state when it is on. */
export const actuator = (on: number) => ({
  widget: { kind: 'relay', active: [on] },
  switch: switchTo(on),
  nameControl,
  graph: stateGraph,
  service: deviceService,
});
