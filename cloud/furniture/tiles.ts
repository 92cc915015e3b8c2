import type { Json, JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { groups, type OldHome } from '../oldHome';

/**
 * Otto's favourites: one of each kind that a tile can show, on two of his controllers and a shared one. This file comes
 * last in alphabetical order, after all whose objects it needs.
 */
const favourites = [
  11_040, 11_050, 11_001, 3012, 3201, 11_046, 11_060, 3103, 29_001, 11_002, 11_005, 11_003, 13_030, 3104, 11_010,
  11_012, 11_070, 13_003, 13_004, 13_001, 13_002, 12_010, 12_003, 24_003, 24_002, 24_001, 11_021, 23_020, 23_021,
  11_008,
]; // prettier-ignore

export function otto(home: OldHome) {
  const presentIds = favourites.filter((id) => home.objects.has(id));
  for (const id of presentIds) home.set(id, 'lk.favorite', 1);
  home.favouriteOrder = presentIds;
  for (const { json, group } of home.objects.values())
    if (!valueIn(json, 'lk.state_name')) home.set(Number(json.id), 'lk.state_name', stateTextOf(json, group));
}

/** The text of an object's state, for objects that have none yet. */
function stateTextOf(json: JsonMap, group: number): Json {
  if (group === groups.system) return json.system_connection_status === 0 ? 'No connection' : 'Online';
  const value = valueIn(json, 'state.value.val');
  if (typeof value === 'number') return json.cloud_type === 321 ? `${value} %` : `${value} °C`;
  if (group === groups.programme) return 'Enabled';
  return valueIn(json, 'state.state.val') === 1 ? 'On' : 'Normal';
}
