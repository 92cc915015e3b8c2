import { FileOpener } from '@capacitor-community/file-opener';
import { writeForOthers } from './phoneFiles';

/** Opens a file in the app that the phone has for its type. */
export async function openFileOnPhone(file: File): Promise<boolean> {
  await FileOpener.open({ filePath: await writeForOthers(file), contentType: file.type });
  return true;
}
