import { datedFileName, fileEnding, shortDate } from '../../../../controls/fileNames';
import type { DeviceFile } from '../../../../core/api/deviceFiles';

const timeOf = ({ createdAt }: DeviceFile) => new Date(createdAt * 1000);

export const backupFileName = (objectName: string, backup: DeviceFile) =>
  datedFileName(objectName.trim() || 'backup', timeOf(backup), fileEnding(backup.name) ?? '.bin');

export const backupDate = (backup: DeviceFile) => shortDate(timeOf(backup));
