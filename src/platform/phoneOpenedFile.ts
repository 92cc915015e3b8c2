import { FileOpener } from '@capacitor-community/file-opener';
import { writeForOthers } from './phoneFiles';

/** Gives a file to the app that is there for such files. */
export async function openFileOnPhone(file: File): Promise<boolean> {
  await FileOpener.open({ filePath: await writeForOthers(file), contentType: file.type });
  return true;
}
