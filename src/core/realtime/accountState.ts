import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { putMember, removeMember } from '../json/order';
import { readJsonPath } from '../json/read';
import { deepCopyJson } from '../json/write';

/** The account's own state, without its objects and settings. */
export class AccountState {
  /** By kind of object, the filters that its lists offer; "systems" are ids. */
  filters: JsonMap = {};
  /** How many objects need attention. */
  attention: Json | undefined;
  /** How many people have asked for access: "friends" and "technicians". */
  access: JsonMap = {};
  /** All running commands and processes, by id. */
  commands: JsonMap = {};
  processes: JsonMap = {};

  /** All systems that the filters name. */
  get systemIds(): number[] {
    const lists = Object.values(this.filters).map((filter) => readJsonPath(['systems'], filter, 'integers') ?? []);
    return [...new Set(lists.flat())];
  }

  apply(type: string, event: JsonMap): void {
    const body = deepCopyJson(event);
    if (type === 'delete') return this.removeEnded(body);
    if (type !== 'add' && type !== 'update') return;
    if (body.attention !== undefined) this.attention = body.attention;
    if (isJsonMap(body.access)) this.access = body.access;
    // The event has the whole account, without requests for access.
    else if (type === 'add' && (body.settings ?? body.filters) !== undefined) this.access = {};
    for (const part of ['filters', 'commands', 'processes'] as const) {
      const changes = body[part];
      if (!isJsonMap(changes)) continue;
      if (type === 'add') this[part] = changes;
      else for (const [key, value] of Object.entries(changes)) putMember(this[part], key, value);
    }
  }

  private removeEnded(body: JsonMap) {
    for (const part of ['commands', 'processes'] as const)
      for (const id of Object.keys(readJsonPath([part], body, 'map') ?? {})) removeMember(this[part], id);
  }
}
