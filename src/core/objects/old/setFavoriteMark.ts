import type { OldCabinetClient } from '../../api/oldCabinet';
import type { ObjectHolder } from './objectHolder';

/**
 * Marks objects as favourites, which the phone's widgets show. False after a failure, which restores the old marks and
 * tells the user.
 */
export async function setFavoriteMark(
  oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
  holders: readonly ObjectHolder[],
  isOn: boolean,
): Promise<boolean> {
  const path = `objects/${isOn ? 'add' : 'delete'}_favorite_objects`;
  const params = { id_objects: holders.map(({ id }) => String(id)) };
  let request: Promise<unknown> | undefined;
  const send = () => (request ??= oldCabinet.legacyRequest(path, { params }));
  const results = await Promise.all(holders.map((holder) => holder.changeBy({ 'lk.favorite': isOn ? 1 : 0 }, send)));
  return results.every(Boolean);
}
