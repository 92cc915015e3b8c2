import { readJsonPath } from '../../../core/json/read';
import { circuitKind } from '../../../core/model/old/circuits';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { linkedRecords } from '../../../core/model/old/records/parse';
import type { ObjectStore } from '../../../core/objects/objectStore';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { holderOf, type ObjectHolder } from '../../../core/objects/old/objectHolder';

const command = 'set_prog_therm';

export const circuitsOf = (programme: ObjectRecord) => linkedRecords(programme, 'lk', 'childs_list') ?? [];

const membersOf = ({ json }: ObjectRecord) =>
  readJsonPath(['config', 'boiler_cascade', 'list'], json, 'integers') ?? [];

/** Whether a boiler takes turns with others at being switched on first. */
export const isInRotation = ({ json }: ObjectRecord): boolean =>
  readJsonPath(['config', 'in_rotation'], json, 'boolean') ??
  readJsonPath(['state', 'in_rotation'], json, 'boolean') ??
  false;

/** The circuits of a cascade in their order, those in the rotation first. */
export function cascadeCircuits(objects: ObjectStore, programme: ObjectRecord): ObjectHolder[] {
  const circuits = circuitsOf(programme);
  const members = membersOf(programme)
    .map((id) => circuits.find((circuit) => circuit.id === id))
    .filter((circuit) => circuit !== undefined)
    .map((circuit) => holderOf(objects, circuit));
  return members.sort((one, other) => Number(isInRotation(other.record)) - Number(isInRotation(one.record)));
}

/** The boilers that can still be added to the cascade. */
export function findAddableBoilers(programme: ObjectRecord): ObjectRecord[] {
  const members = membersOf(programme);
  return circuitsOf(programme).filter((circuit) => !members.includes(circuit.id) && circuitKind(circuit) === 'boiler');
}

/** The ids of a cascade's circuits, in the programme's order, followed by those of new ones. */
export function withBoilers(programme: ObjectRecord, addedIds: readonly number[]): number[] {
  const members = membersOf(programme);
  const currentIds = circuitsOf(programme)
    .map(({ id }) => id)
    .filter((id) => members.includes(id));
  // Another phone may have added the same boiler meanwhile.
  return [...new Set([...currentIds, ...addedIds])];
}

/** Sets the circuits of a cascade and their order. After a refusal, restores them, tells the user, and returns false. */
export function arrangeCascade(objects: ObjectStore, holder: ObjectHolder, ids: readonly number[]): Promise<boolean> {
  const circuits = circuitsOf(holder.record).filter(({ id }) => ids.includes(id));
  const rotation = new Map(circuits.map((circuit) => [circuit.id, isInRotation(holderOf(objects, circuit).record)]));
  const list = ids.map((id) => ({ object_id: id, rotation: rotation.get(id) ?? false }));
  const values = { 'config.boiler_cascade.list': [...ids] };
  return holder.change(values, command, { cascade_params: { list } }, 1);
}

/**
 * Puts a circuit into the rotation or takes it out. It becomes the first or the last of the cascade. After a refusal,
 * restores both, tells the user, and returns false.
 */
export async function switchRotation(
  objects: ObjectStore,
  holder: ObjectHolder,
  circuit: ObjectHolder,
  isOn: boolean,
): Promise<boolean> {
  const holdRotation = (value: boolean, seconds: number) => circuit.setValue('config.in_rotation', value, { seconds });
  const otherIds = cascadeCircuits(objects, holder.record)
    .map(({ id }) => id)
    .filter((id) => id !== circuit.id);
  // Overrides all copies until the response has arrived.
  holdRotation(isOn, Infinity);
  const isTaken = await arrangeCascade(objects, holder, isOn ? [circuit.id, ...otherIds] : [...otherIds, circuit.id]);
  // The controller reports a change with a delay; after a refusal, the next copy is already right.
  if (isTaken) holdRotation(isOn, 20);
  else holdRotation(!isOn, 0);
  return isTaken;
}

export const bindCascade = (holder: ObjectHolder, setting: string) =>
  bindDevice(holder, {
    at: `config.boiler_cascade.${setting}`,
    type: 'integer',
    command,
    param: `cascade_params.${setting}`,
  });
