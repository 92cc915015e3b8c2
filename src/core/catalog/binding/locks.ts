import { typeCode } from '../../model/typeCode';
import type { CloudObject } from '../../objects/cloudObject';
import { catalogText } from '../../texts/catalogTexts';

const boilerAdapter = 0x24;
const bypass = 'settings.global.bypass';

/** Why what lies at a path can't be changed at present; undefined while it can. */
export function whyLocked(object: CloudObject, path: string): string | undefined {
  if (object.isSystemSyncing) return catalogText('app.systemSyncing');
  if (!object.isPathLocked(path)) return undefined;
  const isBypassed =
    path !== bypass && typeCode(object.type).subtype === boilerAdapter && object.valueAt(bypass) === true;
  return catalogText(isBypassed ? 'app.lockedByBypass' : 'app.lockedByProgram');
}
