import { isJsonMap, type JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { type Account, perAccount } from '../accounts';
import { refuse } from '../answers';
import type { Cloud } from '../cloud';

/** What the cloud keeps for an account: time zone, first tabs, boards and layouts. */
export function userSettings(cloud: Cloud) {
  const kept = perAccount((): JsonMap => ({ appearance: { timezone: 3, frontend: { _t: 0 } } }));
  const answer = (user: Account) => ({ ...kept(user), user: { id: user.id, email: user.email } });

  cloud.newCabinet('GET', 'users/settings', ({ user }) => answer(user));
  cloud.newCabinet('PATCH', 'users/settings', ({ user, params }) => {
    const frontend = readJsonPath(['appearance', 'frontend'], params, 'map');
    if (frontend && !Number.isInteger(frontend._t)) return refuse(1001);
    merge(kept(user), params);
    return answer(user);
  });
}

function merge(into: JsonMap, patch: JsonMap) {
  for (const [key, value] of Object.entries(patch)) {
    const old = into[key];
    // First tabs come with the whole frontend: so a removed one vanishes.
    const isWhole = key === 'frontend' && readJsonPath(['pages', 'firstTabs'], value, 'map') !== undefined;
    if (isJsonMap(old) && isJsonMap(value) && !isWhole) merge(old, value);
    else into[key] = value;
  }
}
