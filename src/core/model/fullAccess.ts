import type { ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** Whether the user has full access to an object of the new cabinet, not just permission to view or operate it. */
export const hasFullAccess = (json: ReadonlyJsonMap): boolean =>
  readJsonPath(['access', 'permission'], json, 'integer') === 3;
