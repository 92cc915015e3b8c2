import type { OldCabinetClient } from '../../api/oldCabinet';
import type { Json } from '../../json/json';
import type { ObjectHolder } from './objectHolder';

/**
 * Changes of which events of some controllers the cloud notifies the user, in one request. A failure restores the old
 * values and tells the user.
 * @param valueOf the new value for a controller
 */
export async function changeAlerts(
  oldCabinet: Pick<OldCabinetClient, 'changeSystemsAlert'>,
  systems: readonly ObjectHolder[],
  key: string,
  valueOf: (system: ObjectHolder) => Json,
): Promise<void> {
  const idOf = (system: ObjectHolder) => system.record.systemId ?? system.id;
  const values = new Map(systems.map((system) => [idOf(system), valueOf(system)]));
  let sent: Promise<void> | undefined;
  const send = () => (sent ??= oldCabinet.changeSystemsAlert([...values.keys()], (id) => ({ [key]: values.get(id)! })));
  await Promise.all(systems.map((system) => system.changeBy({ [key]: values.get(idOf(system))! }, send)));
}
