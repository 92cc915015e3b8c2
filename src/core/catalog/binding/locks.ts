import type { CloudObject } from '../../objects/cloudObject';
import { settingLock } from '../../objects/settingRules';
import { catalogText } from '../../texts/catalogTexts';

/** Explains why the value at a path can't be changed now. Undefined if it can. */
export function whyLocked(object: CloudObject, path: string): string | undefined {
  if (object.isSystemSyncing) return catalogText('app.systemSyncing');
  const lock = settingLock(object, path);
  return lock && catalogText(lock === 'bypass' ? 'app.lockedByBypass' : 'app.lockedByProgram');
}
