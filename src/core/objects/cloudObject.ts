import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { typeCode } from '../model/typeCode';
import { StoredObject } from './storedObject';

/** An object of the new cabinet. Closed it can be read; the `ObjectStore` makes it live and changeable. */
export class CloudObject extends StoredObject {
  /** The object itself and those that came with it. */
  relatedObjects: readonly CloudObject[] = [];

  get name(): string {
    return readJsonPath(['name'], this.observed(), 'text') ?? '';
  }

  get systemId(): number | undefined {
    return readJsonPath(['system_id'], this.observed(), 'integer');
  }

  get parentId(): number | undefined {
    return readJsonPath(['parent_id'], this.observed(), 'integer');
  }

  get isSystem(): boolean {
    return typeCode(this.type).isSystem;
  }

  get children(): readonly CloudObject[] {
    return this.relatedObjects.filter((other) => other.id !== this.id && other.parentId === this.id);
  }

  /** The value to show at a dotted path: what is on its way first, then what is stored. */
  valueAt(path: string): Json | undefined {
    return this.storedValueAt(path);
  }

  /** The value as the cloud last reported it. */
  storedValueAt(path: string): Json | undefined {
    let value: Json | undefined = this.observed();
    for (const key of path.split('.')) {
      if (typeof value !== 'object' || value === null || !Object.hasOwn(value, key)) return undefined;
      value = (value as JsonMap)[key];
    }
    return value;
  }

  /** The map that the cloud's events change; call `changed` after it. */
  get ownJson(): JsonMap {
    return this.map;
  }
}
