import { computed } from 'mobx';
import type { CloudObject } from '../core/objects/cloudObject';

/**
 * Whether the controller of a device or programme is out of reach, so that what it shows may be old. Computed, so that
 * the controller's other events don't draw all that belongs to it.
 */
export const isCutOff = (object: CloudObject): boolean =>
  computed(() => !object.isSystem && object.isSystemOffline).get();
