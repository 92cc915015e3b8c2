import type { Lists } from '../../core/lists/lists';
import { wholeSystems } from '../../core/lists/wholeSystems';
import { attempt } from '../../core/settings/storing';

const timeout = 4000;

/** The account's controllers; undefined if they don't load in time. Callers go on without them. */
export const loadSystems = (lists: Lists) =>
  attempt('AccountSystems: список систем не получен: ', () => wholeSystems(lists, timeout));
