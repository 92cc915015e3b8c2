import type { FileAnswer, FileTask } from './filesWorker';

/** The app's own files. Operations on the same file run one after another. */
export interface Files {
  /** Undefined if there is no such file. */
  read(name: string): Promise<File | undefined>;
  append(name: string, text: string): Promise<void>;
  replace(name: string, data: string | Blob): Promise<void>;
  remove(name: string): Promise<void>;
}

export function memoryFiles(): Files {
  const files = new Map<string, File>();
  const put = (name: string, parts: BlobPart[]) => void files.set(name, new File(parts, name));
  return {
    read: async (name) => files.get(name),
    append: async (name, text) => put(name, [files.get(name) ?? '', text]),
    replace: async (name, data) => put(name, [data]),
    remove: async (name) => void files.delete(name),
  };
}

/**
 * Files in the origin private file system, or in memory without one. A lock shared by all windows makes the operations
 * on a file run one after another.
 */
export function browserFiles(): Files {
  if (!navigator.storage) return memoryFiles();
  const change = changer();
  const locked = <T>(name: string, work: (folder: FileSystemDirectoryHandle) => Promise<T>): Promise<T> =>
    navigator.locks.request(`file ${name}`, async () => work(await navigator.storage.getDirectory()));

  return {
    read: (name) =>
      locked(name, (folder) =>
        absentAsUndefined(async () => {
          const file = await (await folder.getFileHandle(name)).getFile();
          // A copy, since the file becomes unreadable once its content changes.
          return new File([await file.arrayBuffer()], name, { lastModified: file.lastModified });
        }),
      ),
    append: (name, text) => locked(name, () => change({ name, kind: 'append', data: text })),
    replace: (name, data) =>
      locked(name, async (folder) => {
        if (!('createWritable' in FileSystemFileHandle.prototype)) return change({ name, kind: 'replace', data });
        // The old content stays until the new one is complete.
        const stream = await (await folder.getFileHandle(name, { create: true })).createWritable();
        await stream.write(data);
        await stream.close();
      }),
    remove: (name) => locked(name, (folder) => absentAsUndefined(() => folder.removeEntry(name))),
  };
}

async function absentAsUndefined<T>(work: () => Promise<T>): Promise<T | undefined> {
  try {
    return await work();
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotFoundError') return undefined;
    throw error;
  }
}

/** Changes files in a worker, which the first change starts. */
function changer(): (task: Omit<FileTask, 'id'>) => Promise<void> {
  const waiting = new Map<number, { resolve(): void; reject(error: unknown): void }>();
  let worker: Worker | undefined;
  let lastId = 0;

  function begin(): Worker {
    const made = new Worker(new URL('./filesWorker.ts', import.meta.url), { type: 'module' });
    made.onmessage = ({ data }: MessageEvent<FileAnswer>) => {
      const call = waiting.get(data.id);
      waiting.delete(data.id);
      if ('error' in data) call?.reject(data.error);
      else call?.resolve();
    };
    made.onerror = () => {
      worker = undefined;
      for (const call of waiting.values()) call.reject(new Error('Files are out of reach'));
      waiting.clear();
    };
    return made;
  }

  return (task) =>
    new Promise((resolve, reject) => {
      const id = ++lastId;
      worker ??= begin();
      worker.postMessage({ ...task, id } satisfies FileTask);
      waiting.set(id, { resolve, reject });
    });
}
