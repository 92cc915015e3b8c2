import { runInAction } from 'mobx';
import type { NewCabinetClient } from '../api/newCabinet';
import type { CloudObject } from './cloudObject';

const paths = { favorite: 'objects/favorites', hidden: 'objects/hidden' } as const;

/** Marks objects as favourites, which have lists of their own, or as hidden, which takes them off the usual lists. */
export class Marks {
  constructor(private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>) {}

  /** Marks all of the objects or none. The caller tells the user of a failure. */
  async set(objects: readonly CloudObject[], mark: keyof typeof paths, isOn: boolean): Promise<void> {
    if (!objects.length) return;
    await this.newCabinet.v3Call(paths[mark], 'PUT', { status: isOn, ids: objects.map(({ id }) => id) });
    runInAction(() => objects.forEach((object) => object.applySnapshot({ [mark]: isOn })));
  }
}
