import { readJsonPath } from '../../../core/json/read';
import { DiscreteSensorRecord, stateNamesIn } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

const namesPath = 'config.state_name';
/** Waits before sending a new name, since users often rename both states. */
const sendDelay = 5000;

export function stateNamesOf(record: ObjectRecord): [string, string] {
  const names = record instanceof DiscreteSensorRecord ? record.stateNames : stateNamesIn(record);
  return [names?.[0] ?? '', names?.[1] ?? ''];
}

/** Renames a state of a sensor. Both names are sent together, some seconds after the last change. */
export function renameState(holder: ObjectHolder, index: 0 | 1, name: string): void {
  const readNames = () => stateNamesOf(holder.record);
  // Keeps the other name in its stored form: the decoded one would count as a change.
  const names = readJsonPath([], holder.valueAt(namesPath), 'texts') ?? readNames();
  holder.setValue(namesPath, Object.assign(['', ''], names, { [index]: name }), { isMerged: true });
  const send = () => {
    const bothNames = holder.valueAt(namesPath)!;
    void holder.changeWhole(namesPath, bothNames, 'send_parameters_to_3x_sensor', () => ({ state_name: readNames() }));
  };
  holder.sendAfterPause(namesPath, send, sendDelay);
}
