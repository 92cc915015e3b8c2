import { readJsonPath } from '../../../core/json/read';
import { DiscreteSensorRecord, stateNamesIn } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

const path = 'config.state_name';
/** Waits before sending a new name, since users often rename both states. */
const pause = 5000;

export function stateNamesOf(record: ObjectRecord): [string, string] {
  const names = record instanceof DiscreteSensorRecord ? record.stateNames : stateNamesIn(record);
  return [names?.[0] ?? '', names?.[1] ?? ''];
}

/** Renames a state of a sensor. Both names are sent together, some seconds after the last change. */
export function nameState(holder: ObjectHolder, at: 0 | 1, name: string): void {
  const read = () => stateNamesOf(holder.record);
  // Keeps the other name in its stored form: the decoded one would count as a change.
  const names = readJsonPath([], holder.valueAt(path), 'texts') ?? read();
  holder.setValue(path, Object.assign(['', ''], names, { [at]: name }), { isMerged: true });
  const send = () => {
    const both = holder.valueAt(path)!;
    void holder.changeWhole(path, both, 'send_parameters_to_3x_sensor', () => ({ state_name: read() }));
  };
  holder.debounce(path, send, pause);
}
