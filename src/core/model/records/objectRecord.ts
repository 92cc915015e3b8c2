import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';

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

/** A value that some number stands for the lack of. */
export const numberUnless = (path: string, none: number) => {
  const read = number(path);
  return (json: JsonMap) => (read(json) === none ? undefined : read(json));
};

/** The first of several readings that gives something. */
export const either =
  <T>(...readers: Reader<T | undefined>[]) =>
  (json: JsonMap) => {
    for (const read of readers) {
      const value = read(json);
      if (value !== undefined) return value;
    }
    return undefined;
  };

/** The class with a getter for each of these fields; it reads the object's JSON whenever it is asked. */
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

/** A typed view of an object of the old cabinet. Its JSON is shared with whoever fetched it, and never copied. */
export class ObjectRecord extends withFields(JsonView, {
  localId: integer('local_id'),
  /** The controller that it belongs to. */
  systemId: integer('id_system'),
  systemName: text('system_name'),
  /** The controller's serial number. */
  systemIdent: text('system_ident'),
  /** 1 while the controller is connected with the cloud. */
  connectionStatus: integer('system_connection_status'),
  /** 2: its owner shares it with the user; 3: the user shares it with others. */
  shareStatus: integer('lk.share_status'),
  ownerName: text('owner_info.name'),
  ownerEmail: text('owner_info.email'),
  isOwner: boolean('owner_status'),
  /** The user's rights as letters, such as "rwx". */
  security: text('security'),
  /** The period that its charts last showed. */
  scale: integer('mobile_config.scale'),
}) {
  get id(): number {
    return readJsonPath(['id'], this.json, 'integer') ?? -1;
  }

  get name(): string {
    return readJsonPath(['config', 'name'], this.json, 'text') ?? readJsonPath(['name'], this.json, 'text') ?? '';
  }

  /** Else the user may only look. */
  get hasFullAccess(): boolean {
    const { security = '' } = this;
    return security.includes('x') || security === '111';
  }

  /** What the cloud calls its state. */
  get stateName(): string {
    const { json } = this;
    return readJsonPath(['lk', 'state_name'], json, 'text') ?? readJsonPath(['state_name'], json, 'text') ?? ' ';
  }
}

/** A record that no cloud knows, such as a choice in a list of devices. */
export function namedRecord(name: string, kind?: number): ObjectRecord {
  return new ObjectRecord({ config: { name }, cloud_type: kind ?? null });
}
