import type { ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** New cabinet: whether the user has full access to an object, not just to view or operate it. */
export const hasFullAccess = (json: ReadonlyJsonMap): boolean =>
  readJsonPath(['access', 'permission'], json, 'integer') === 3;
