import type { DeviceFile } from '../../../../core/api/deviceFiles';
import { clockText, twoDigits } from '../../../../core/texts/dateText';
import { toDisplayTime } from '../../../../core/texts/displayTime';
import { timeText } from '../../../../ui/dates/timeText';

const timeOf = ({ createdAt }: DeviceFile) => toDisplayTime(new Date(createdAt * 1000));

/** "House 2024-03-05 14-07.bin", without what no file's name may have. */
export function backupFileName(objectName: string, backup: DeviceFile): string {
  const base = objectName.trim().replace(/[\\/:*?"<>|]/g, '_') || 'backup';
  const { year, month, day, hour, minute } = timeOf(backup);
  const date = [year, month, day].map(twoDigits).join('-');
  const ending = /\.[a-z0-9]+$/i.exec(backup.name)?.[0] ?? '.bin';
  return `${base} ${date} ${twoDigits(hour)}-${twoDigits(minute)}${ending}`;
}

/** "5 March, 14:07"; another year than this one is named. */
export function backupDate(backup: DeviceFile): string {
  const time = timeOf(backup);
  const isThisYear = time.year === toDisplayTime(new Date()).year;
  return `${timeText('day', time)}${isThisYear ? '' : ` ${time.year}`}, ${clockText(time)}`;
}
