import type { JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { deepCopyJson, setJsonAtPath } from '../../../core/json/write';
import { kindCodeOf } from '../../../core/model/kinds';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { linkedRecords } from '../../../core/model/records/parse';
import { bindDevice } from '../../../core/objects/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

const boilerCircuit = 32777;
const command = 'set_prog_therm';

const circuitsOf = (programme: ObjectRecord) => linkedRecords(programme, 'lk', 'childs_list') ?? [];

const membersOf = ({ json }: ObjectRecord) =>
  readJsonPath(['config', 'boiler_cascade', 'list'], json, 'integers') ?? [];

/** Whether a boiler takes turns with others in being the first. */
export const isInRotation = ({ json }: Pick<ObjectRecord, 'json'>): boolean =>
  readJsonPath(['config', 'in_rotation'], json, 'boolean') ??
  readJsonPath(['state', 'in_rotation'], json, 'boolean') ??
  false;

/** The circuits of a cascade in their order. Those that take turns come before the others. */
export function cascadeCircuits(programme: ObjectRecord): ObjectRecord[] {
  const circuits = circuitsOf(programme);
  const members = membersOf(programme).flatMap((id) => circuits.find((circuit) => circuit.id === id) ?? []);
  return members.sort((one, other) => Number(isInRotation(other)) - Number(isInRotation(one)));
}

/** The boilers that can still be added to the cascade. */
export function otherBoilers(programme: ObjectRecord): ObjectRecord[] {
  const members = membersOf(programme);
  return circuitsOf(programme).filter(
    (circuit) => !members.includes(circuit.id) && kindCodeOf(circuit) === boilerCircuit,
  );
}

/** The new circuits go to the end; the others fall back into the order in which the programme has them. */
export function withBoilers(programme: ObjectRecord, added: readonly number[]): number[] {
  const members = membersOf(programme);
  const before = circuitsOf(programme).flatMap(({ id }) => (members.includes(id) ? id : []));
  return [...before, ...added];
}

/**
 * Makes these the circuits of the cascade, in this order. False once refused, taken back and told.
 * @param turned the one that has just been put into the rotation, or taken out of it
 */
export function arrangeCascade(
  holder: ObjectHolder,
  ids: readonly number[],
  turned?: { id: number; isOn: boolean },
): Promise<boolean> {
  const children = deepCopyJson(readJsonPath(['lk', 'childs_list'], holder.record.json, 'list') ?? []);
  const circuits = new Map(children.map((child) => [readJsonPath(['id'], child, 'integer'), child as JsonMap]));
  const changed = turned && circuits.get(turned.id);
  if (changed) setJsonAtPath(changed, ['config', 'in_rotation'], turned.isOn);
  const list = ids.map((id) => ({ object_id: id, rotation: isInRotation({ json: circuits.get(id) ?? {} }) }));
  const values = { 'config.boiler_cascade.list': [...ids], ...(changed && { 'lk.childs_list': children }) };
  // The circuits aren't held for longer: what they report comes with them.
  return holder.change(values, command, { cascade_params: { list } }, 1, changed && { seconds: 10 });
}

/** One of the numbers that a cascade is set by. */
export const bindCascade = (holder: ObjectHolder, setting: string) =>
  bindDevice(holder, {
    at: `config.boiler_cascade.${setting}`,
    type: 'integer',
    command,
    param: `cascade_params.${setting}`,
  });
