import { runInAction } from 'mobx';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { CloudObject } from './cloudObject';
import type { ObjectHolder } from './objectHolder';

const paths = { favorite: 'objects/favorites', hidden: 'objects/hidden' } as const;

/** What users mark objects with: favourites stand in lists of their own, hidden ones leave the usual lists. */
export class Marks {
  constructor(
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
  ) {}

  /** New cabinet: all of them or none. The caller tells a failure. */
  async set(objects: readonly CloudObject[], mark: keyof typeof paths, isOn: boolean): Promise<void> {
    if (!objects.length) return;
    await this.newCabinet.v3Call(paths[mark], 'PUT', { status: isOn, ids: objects.map(({ id }) => id) });
    runInAction(() => objects.forEach((object) => object.takeCopy({ [mark]: isOn })));
  }

  /** Old cabinet, where favourites are what the phone's widgets show. False once refused, taken back and told. */
  async setFavoriteMark(holders: readonly ObjectHolder[], isOn: boolean): Promise<boolean> {
    const path = `objects/${isOn ? 'add' : 'delete'}_favorite_objects`;
    const params = { id_objects: holders.map(({ id }) => String(id)) };
    let sent: Promise<unknown> | undefined;
    const send = () => (sent ??= this.oldCabinet.legacyRequest(path, { params }));
    const results = await Promise.all(holders.map((holder) => holder.changeBy({ 'lk.favorite': isOn ? 1 : 0 }, send)));
    return results.every(Boolean);
  }
}
