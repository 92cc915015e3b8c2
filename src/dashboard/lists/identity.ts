import { untracked } from 'mobx';
import type { CloudObject } from '../../core/objects/cloudObject';

/** What never changes of an object. Whoever reads it here isn't drawn again when something else of it does. */
export const identityOf = (object: CloudObject): Pick<CloudObject, 'id' | 'type' | 'isSystem'> =>
  untracked(() => ({ id: object.id, type: object.type, isSystem: object.isSystem }));
