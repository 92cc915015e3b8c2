import { stateCodes } from '../states';
import { stateGraph } from './charts';
import { nameControl } from './sections';
import { deleteDevice } from './service';
import { switchTo } from './switches';

/** The switch of a programme. Arming can be cancelled, and a programme that raises an alarm can be switched off. */
export const programSwitch = (on: number) =>
  switchTo([on, stateCodes.arming, stateCodes.alarm], [stateCodes.noConnection, stateCodes.disarming]);

/** The config of a programme with a switch. `on` is the state that means "on". */
export const program = (on = stateCodes.objectEnabled) => ({
  widget: { kind: 'program', active: [on] },
  switch: programSwitch(on),
  nameControl,
  graph: stateGraph,
  service: [deleteDevice],
});

/** The command that ends the alarm of a programme. */
export const alarmReset = { command: 40, when: { path: 'dashboard.is_alarm', equals: true } };
