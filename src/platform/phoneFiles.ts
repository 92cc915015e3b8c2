import { Capacitor } from '@capacitor/core';
import { Directory, Encoding, Filesystem, type PluginError } from '@capacitor/filesystem';
import type { Files } from './files';

const directory = Directory.Data;
const encoding = Encoding.UTF8;

async function absentAsUndefined<T>(work: Promise<T>): Promise<T | undefined> {
  try {
    return await work;
  } catch (error) {
    if ((error as PluginError).code === 'OS-PLUG-FILE-0008') return undefined;
    throw error;
  }
}

/** Without a folder the path is a whole address. An absent file is no failure. */
export async function deletePhoneFile(path: string, folder?: Directory): Promise<void> {
  await absentAsUndefined(Filesystem.deleteFile({ path, directory: folder }));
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

/** Puts a copy where other apps may read it, and gives its address. */
export async function writeForOthers(file: File): Promise<string> {
  const path = file.name.replace(/[/\\]/g, '_');
  const { uri } = await Filesystem.writeFile({ path, directory: Directory.Cache, data: await base64(file) });
  return uri;
}

/** The app's own documents folder, which other apps can't see. */
export function phoneFiles(): Files {
  const last = new Map<string, Promise<unknown>>();
  function afterOthers<T>(path: string, work: () => Promise<T>): Promise<T> {
    const turn = (last.get(path) ?? Promise.resolve()).then(work, work);
    last.set(path, turn);
    return turn;
  }
  return {
    read: (path) =>
      afterOthers(path, async () => {
        const found = await absentAsUndefined(Filesystem.stat({ path, directory }));
        if (!found) return undefined;
        const content = await fetch(Capacitor.convertFileSrc(found.uri));
        return new File([await content.blob()], path, { lastModified: found.mtime });
      }),
    append: (path, data) => afterOthers(path, () => Filesystem.appendFile({ path, directory, data, encoding })),
    replace: (path, data) =>
      afterOthers(path, async () => {
        if (typeof data === 'string') await Filesystem.writeFile({ path, directory, data, encoding });
        else await Filesystem.writeFile({ path, directory, data: await base64(data) });
      }),
    remove: (path) => afterOthers(path, () => deletePhoneFile(path, directory)),
  };
}
