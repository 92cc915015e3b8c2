import { computed } from 'mobx';
import type { CloudObject } from '../core/objects/cloudObject';

/**
 * Whether an object's controller is offline, so that the values may be out of date. Computed, so that other events of
 * the controller don't re-render all its objects.
 */
export const isControllerOffline = (object: CloudObject): boolean =>
  computed(() => !object.isSystem && object.isSystemOffline).get();
