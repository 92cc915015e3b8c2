import type { CloudObject } from '../../core/objects/cloudObject';

/** "access.sharing" of an object that belongs to another user. */
const received = 2;

/** Whether an object belongs to another user. */
export const isReceived = (object: CloudObject): boolean => object.valueAt('access.sharing') === received;
