import type { Lists } from '../../core/lists/lists';
import { wholeSystems } from '../../core/lists/wholeSystems';
import { attempt } from '../../core/settings/storing';

const patience = 4000;

/** The account's controllers; undefined when they don't come in time, which ends nothing. */
export const accountSystems = (lists: Lists) =>
  attempt('AccountSystems: список систем не получен: ', () => wholeSystems(lists, patience));
