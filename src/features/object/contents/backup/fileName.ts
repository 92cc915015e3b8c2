import { datedFileName, fileEnding } from '../../../../controls/fileNames';
import type { DeviceFile } from '../../../../core/api/deviceFiles';
import { clockText } from '../../../../core/texts/dateText';
import { toDisplayTime } from '../../../../core/texts/displayTime';
import { dateOf } from '../../../../core/texts/relativeTime';

const timeOf = ({ createdAt }: DeviceFile) => new Date(createdAt * 1000);

export const backupFileName = (objectName: string, backup: DeviceFile) =>
  datedFileName(objectName.trim() || 'backup', timeOf(backup), fileEnding(backup.name) ?? '.bin');

/** Such as "March 5, 14:07"; the year is added unless it is the current one. */
export function backupDate(backup: DeviceFile): string {
  const time = toDisplayTime(timeOf(backup));
  return `${dateOf(time, toDisplayTime(new Date()).year)}, ${clockText(time)}`;
}
