import { isJsonMap, type JsonMap } from '../../src/core/json/json';
import type { PatchOperation } from '../../src/core/json/patches';
import { readJsonPath } from '../../src/core/json/read';
import { type Account, perAccount } from '../accounts';
import { type AnswerMap, refuse } from '../answers';
import type { Cloud } from '../cloud';

const storedSettings = perAccount((): JsonMap => ({ appearance: { timezone: 3, frontend: { _t: 0 } } }));

/** The settings that the cloud keeps for an account: time zone, first tabs, boards and layouts. */
export const settingsOf = (user: Account) => ({ ...storedSettings(user), user: { id: user.id, email: user.email } });

export function userSettings(cloud: Cloud) {
  cloud.newCabinet('GET', 'users/settings', ({ user }) => settingsOf(user));
  cloud.newCabinet('PATCH', 'users/settings', ({ user, params }) => {
    const frontend = readJsonPath(['appearance', 'frontend'], params, 'map');
    if (frontend && !Number.isInteger(frontend._t)) return refuse('invalidParameters');
    cloud.streams.notifyAccount(user, { updates: merge(storedSettings(user), params, '$') as AnswerMap[] });
    return settingsOf(user);
  });
}

/** Merges a patch. Returns the changes for event streams. */
function merge(target: JsonMap, patch: JsonMap, path: string): PatchOperation[] {
  return Object.entries(patch).flatMap(([key, value]) => {
    const old = target[key];
    // A patch with first tabs replaces all frontend settings, so that removed tabs vanish.
    const isReplaced = key === 'frontend' && readJsonPath(['pages', 'firstTabs'], value, 'map') !== undefined;
    if (isJsonMap(old) && isJsonMap(value) && !isReplaced) return merge(old, value, `${path}.${key}`);
    target[key] = value;
    return [{ jsonpath: path, operation: 'add', key, value }];
  });
}
