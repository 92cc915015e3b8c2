import { readJsonPath } from '../../../core/json/read';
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
  const read = () => stateNamesOf(holder.record);
  // The other one stays as it is stored, else it would look changed here.
  const names = readJsonPath([], holder.valueAt(path), 'texts') ?? read();
  holder.setValue(path, Object.assign(['', ''], names, { [at]: name }), { isWhole: true });
  const send = () => {
    const both = holder.valueAt(path)!;
    void holder.changeWhole(path, both, 'send_parameters_to_3x_sensor', () => ({ state_name: read() }));
  };
  holder.sendAfterPause(path, send, pause);
}
