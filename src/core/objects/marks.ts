import { runInAction } from 'mobx';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { CloudObject } from './cloudObject';
import type { ObjectHolder } from './old/objectHolder';

const paths = { favorite: 'objects/favorites', hidden: 'objects/hidden' } as const;

/** Marks objects as favourites, which have lists of their own, or as hidden, which takes them off the usual lists. */
export class Marks {
  constructor(
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
  ) {}

  /** Marks objects of the new cabinet: all of them or none. The caller tells the user of a failure. */
  async set(objects: readonly CloudObject[], mark: keyof typeof paths, isOn: boolean): Promise<void> {
    if (!objects.length) return;
    await this.newCabinet.v3Call(paths[mark], 'PUT', { status: isOn, ids: objects.map(({ id }) => id) });
    runInAction(() => objects.forEach((object) => object.applySnapshot({ [mark]: isOn })));
  }

  /**
   * Marks objects of the old cabinet, whose favourites are shown by the phone's widgets. False after a failure, which
   * restores the old marks and tells the user.
   */
  async setFavoriteMark(holders: readonly ObjectHolder[], isOn: boolean): Promise<boolean> {
    const path = `objects/${isOn ? 'add' : 'delete'}_favorite_objects`;
    const params = { id_objects: holders.map(({ id }) => String(id)) };
    let request: Promise<unknown> | undefined;
    const send = () => (request ??= this.oldCabinet.legacyRequest(path, { params }));
    const results = await Promise.all(holders.map((holder) => holder.changeBy({ 'lk.favorite': isOn ? 1 : 0 }, send)));
    return results.every(Boolean);
  }
}
