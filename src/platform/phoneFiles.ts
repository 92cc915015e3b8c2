import { Capacitor } from '@capacitor/core';
import { Directory, Encoding, Filesystem, type PluginError } from '@capacitor/filesystem';
import type { Files } from './files';

const directory = Directory.Data;
const encoding = Encoding.UTF8;

async function undefinedIfMissing<T>(operation: Promise<T>): Promise<T | undefined> {
  try {
    return await operation;
  } catch (error) {
    if ((error as PluginError).code === 'OS-PLUG-FILE-0008') return undefined;
    throw error;
  }
}

/** Deletes a file if it exists. Without `folder`, `path` is a full URI. */
export async function deletePhoneFile(path: string, folder?: Directory): Promise<void> {
  await undefinedIfMissing(Filesystem.deleteFile({ path, directory: folder }));
}

export async function base64(data: Blob): Promise<string> {
  const reader = new FileReader();
  await new Promise((resolve, reject) => {
    reader.onload = resolve;
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(data);
  });
  return String(reader.result).split(',')[1] ?? '';
}

/** Writes a copy that other apps may read, and returns its URI. */
export async function writeForOthers(file: File): Promise<string> {
  const path = file.name.replace(/[/\\]/g, '_');
  const { uri } = await Filesystem.writeFile({ path, directory: Directory.Cache, data: await base64(file) });
  return uri;
}

/** The app's own documents folder, which other apps can't see. */
export function phoneFiles(): Files {
  const lastOperations = new Map<string, Promise<unknown>>();
  function inTurn<T>(path: string, operation: () => Promise<T>): Promise<T> {
    const result = (lastOperations.get(path) ?? Promise.resolve()).then(operation, operation);
    lastOperations.set(path, result);
    return result;
  }
  return {
    read: (path) =>
      inTurn(path, async () => {
        const fileInfo = await undefinedIfMissing(Filesystem.stat({ path, directory }));
        if (!fileInfo) return undefined;
        const content = await fetch(Capacitor.convertFileSrc(fileInfo.uri));
        return new File([await content.blob()], path, { lastModified: fileInfo.mtime });
      }),
    append: (path, data) => inTurn(path, () => Filesystem.appendFile({ path, directory, data, encoding })),
    replace: (path, data) =>
      inTurn(path, async () => {
        if (typeof data === 'string') await Filesystem.writeFile({ path, directory, data, encoding });
        else await Filesystem.writeFile({ path, directory, data: await base64(data) });
      }),
    remove: (path) => inTurn(path, () => deletePhoneFile(path, directory)),
  };
}
