import type { FileTask, FileTaskResult } from './filesWorker';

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
  const store = (name: string, parts: BlobPart[]) => void files.set(name, new File(parts, name));
  return {
    read: async (name) => files.get(name),
    append: async (name, text) => store(name, [files.get(name) ?? '', text]),
    replace: async (name, data) => store(name, [data]),
    remove: async (name) => void files.delete(name),
  };
}

/**
 * Files in the origin private file system, or in memory without one. A lock shared by all windows makes the operations
 * on a file run one after another.
 */
export function browserFiles(): Files {
  if (!navigator.storage) return memoryFiles();
  const runInWorker = fileWorker();
  const withLock = <T>(name: string, operation: (folder: FileSystemDirectoryHandle) => Promise<T>): Promise<T> =>
    navigator.locks.request(`file ${name}`, async () => operation(await navigator.storage.getDirectory()));

  return {
    read: (name) =>
      withLock(name, (folder) =>
        undefinedIfMissing(async () => {
          const file = await (await folder.getFileHandle(name)).getFile();
          // A copy, since the file becomes unreadable once its content changes.
          return new File([await file.arrayBuffer()], name, { lastModified: file.lastModified });
        }),
      ),
    append: (name, text) => withLock(name, () => runInWorker({ name, kind: 'append', data: text })),
    replace: (name, data) =>
      withLock(name, async (folder) => {
        if (!('createWritable' in FileSystemFileHandle.prototype)) return runInWorker({ name, kind: 'replace', data });
        // The old content stays until the new one is complete.
        const stream = await (await folder.getFileHandle(name, { create: true })).createWritable();
        await stream.write(data);
        await stream.close();
      }),
    remove: (name) => withLock(name, (folder) => undefinedIfMissing(() => folder.removeEntry(name))),
  };
}

async function undefinedIfMissing<T>(operation: () => Promise<T>): Promise<T | undefined> {
  try {
    return await operation();
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotFoundError') return undefined;
    throw error;
  }
}

/** Changes files in a worker, which the first change starts. */
function fileWorker(): (task: Omit<FileTask, 'id'>) => Promise<void> {
  const pendingTasks = new Map<number, { resolve(): void; reject(error: unknown): void }>();
  let worker: Worker | undefined;
  let lastId = 0;

  function startWorker(): Worker {
    const newWorker = new Worker(new URL('./filesWorker.ts', import.meta.url), { type: 'module' });
    newWorker.onmessage = ({ data }: MessageEvent<FileTaskResult>) => {
      const pendingTask = pendingTasks.get(data.id);
      pendingTasks.delete(data.id);
      if ('error' in data) pendingTask?.reject(data.error);
      else pendingTask?.resolve();
    };
    newWorker.onerror = () => {
      worker = undefined;
      for (const pendingTask of pendingTasks.values()) pendingTask.reject(new Error('Files are out of reach'));
      pendingTasks.clear();
    };
    return newWorker;
  }

  return (task) =>
    new Promise((resolve, reject) => {
      const id = ++lastId;
      worker ??= startWorker();
      worker.postMessage({ ...task, id } satisfies FileTask);
      pendingTasks.set(id, { resolve, reject });
    });
}
