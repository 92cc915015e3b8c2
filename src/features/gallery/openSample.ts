/*
 * Registers a sample object with the local commands and opens it in the store with their send
 * function. Events that come back are applied to the same object, which closes the loop without a
 * server.
 */
import type { LocalCommands } from '../../core/catalog/samples/localCommands';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { applyObjectEvent } from '../../core/objects/objectEvents';
import type { ObjectStore } from '../../core/objects/objectStore';

/** Opens a sample object for commands, which never leave the gallery. */
export function openSample(object: CloudObject, store: Pick<ObjectStore, 'openObject'>, commands: LocalCommands): void {
  const receive = (event: string, body: JsonMap) => {
    applyObjectEvent(object, event, body);
    return true;
  };
  // Registered by id, so samples that are open together need different ids.
  commands.objects.set(object.id, { json: object.ownJson, receive });
  store.openObject(object, { subscribe: false, send: commands.send });
}
