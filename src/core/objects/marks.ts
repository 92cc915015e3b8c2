import { runInAction } from 'mobx';
import { rethrowAsDoubt } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { translate } from '../texts/translate';
import type { CloudObject } from './cloudObject';

const paths = { favorite: 'objects/favorites', hidden: 'objects/hidden' } as const;

/** Marks objects as favourites, which have lists of their own, or as hidden, which takes them off the usual lists. */
export class Marks {
  constructor(private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>) {}

  /**
   * Marks all of the objects or none. The caller tells the user of a failure; "try again" would be wrong after a lost
   * answer, since the next tap removes the mark that the cloud has set.
   */
  async set(objects: readonly CloudObject[], mark: keyof typeof paths, isOn: boolean): Promise<void> {
    if (!objects.length) return;
    await this.newCabinet
      .v3Call(paths[mark], 'PUT', { status: isOn, ids: objects.map(({ id }) => id) })
      .catch((failure: unknown) => {
        // The cloud may have reported the change already, so that only its answer got lost.
        if (objects.some((object) => (object.valueAt(mark) === true) !== isOn))
          rethrowAsDoubt(failure, translate('marks.doubt'));
      });
    runInAction(() => objects.forEach((object) => object.applySnapshot({ [mark]: isOn })));
  }
}
