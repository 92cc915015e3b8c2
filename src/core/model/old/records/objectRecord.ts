import type { JsonMap } from '../../../json/json';
import { readJsonPath } from '../../../json/read';

type Reader<T> = (json: JsonMap) => T;
type Values<F> = { readonly [K in keyof F]: F[K] extends Reader<infer T> ? T : never };

const reader =
  <T extends 'integer' | 'number' | 'boolean' | 'flag' | 'text'>(type: T) =>
  (path: string) => {
    const keys = path.split('.');
    return (json: JsonMap) => readJsonPath(keys, json, type);
  };

export const integer = reader('integer');
export const number = reader('number');
export const boolean = reader('boolean');
export const flag = reader('flag');
export const text = reader('text');

/** Reads a number, where `none` means that there is no value. */
export const numberUnless = (path: string, none: number) => {
  const read = number(path);
  return (json: JsonMap) => (read(json) === none ? undefined : read(json));
};

/** Returns the first defined value of several readers. */
export const either =
  <T>(...readers: Reader<T | undefined>[]) =>
  (json: JsonMap) => {
    for (const read of readers) {
      const value = read(json);
      if (value !== undefined) return value;
    }
    return undefined;
  };

/** Extends a class with a getter for each field. Getters read the object's JSON on each access. */
export function withFields<R extends { json: JsonMap }, F extends Record<string, Reader<unknown>>>(
  Base: new (json: JsonMap) => R,
  fields: F,
): new (json: JsonMap) => R & Values<F> {
  class Fields extends (Base as new (json: JsonMap) => { json: JsonMap }) {}
  for (const [name, read] of Object.entries(fields))
    Object.defineProperty(Fields.prototype, name, {
      get(this: R) {
        return read(this.json);
      },
    });
  return Fields as new (json: JsonMap) => R & Values<F>;
}

class JsonView {
  constructor(readonly json: JsonMap) {}
}

/** A typed view of an object of the old cabinet. Its JSON is shared with the code that fetched it, never copied. */
export class ObjectRecord extends withFields(JsonView, {
  localId: integer('local_id'),
  /** The id of the object's controller. */
  systemId: integer('id_system'),
  systemName: text('system_name'),
  /** The controller's serial number. */
  systemIdent: text('system_ident'),
  /** 1 while the controller is connected to the cloud. */
  connectionStatus: integer('system_connection_status'),
  /** 2: the owner shares the object with the user; 3: the user shares it with others. */
  shareStatus: integer('lk.share_status'),
  ownerName: text('owner_info.name'),
  ownerEmail: text('owner_info.email'),
  isOwner: boolean('owner_status'),
  /** The user's rights as letters, such as "rwx". */
  security: text('security'),
  /** The last period of its charts, as an index of `intervalPresets`. */
  scale: integer('mobile_config.scale'),
}) {
  get id(): number {
    return readJsonPath(['id'], this.json, 'integer') ?? -1;
  }

  get name(): string {
    return readJsonPath(['config', 'name'], this.json, 'text') ?? readJsonPath(['name'], this.json, 'text') ?? '';
  }

  /** Otherwise the object is read-only. */
  get hasFullAccess(): boolean {
    const { security = '' } = this;
    return security.includes('x') || security === '111';
  }

  /** The cloud's name for the object's state. */
  get stateName(): string {
    const { json } = this;
    return readJsonPath(['lk', 'state_name'], json, 'text') ?? readJsonPath(['state_name'], json, 'text') ?? ' ';
  }
}

/** Makes a local record, such as a choice in a list of devices. */
export function namedRecord(name: string, kind?: number): ObjectRecord {
  return new ObjectRecord({ config: { name }, cloud_type: kind ?? null });
}
