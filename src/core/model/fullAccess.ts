import type { ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';

/** New cabinet: whether the user may do all with an object, and not just see or use it. */
export const hasFullAccess = (json: ReadonlyJsonMap): boolean =>
  readJsonPath(['access', 'permission'], json, 'integer') === 3;
