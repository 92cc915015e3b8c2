import { DiscreteSensorRecord, stateNamesIn } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

const path = 'config.state_name';
/** Whoever names one state often names the other too. */
const pause = 5000;

/** What the first and the second state of a sensor are called. */
export function stateNamesOf(record: ObjectRecord): [string, string] {
  const names = record instanceof DiscreteSensorRecord ? record.stateNames : stateNamesIn(record);
  return [names?.[0] ?? '', names?.[1] ?? ''];
}

/** Both names go out together, a while after the last change. */
export function nameState(holder: ObjectHolder, at: 0 | 1, name: string): void {
  const names = stateNamesOf(holder.record);
  names[at] = name;
  holder.setValue(path, names);
  holder.sendAfterPause(
    path,
    () => {
      void holder.change({ [path]: names }, 'send_parameters_to_3x_sensor', { state_name: names });
    },
    pause,
  );
}
