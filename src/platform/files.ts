import type { FileAnswer, FileTask } from './filesWorker';

/** The app's own files. One thing at a time happens to a file. */
export interface Files {
  /** Text, size and date; undefined when there is no such file. */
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

/** The origin's private file system. */
export function browserFiles(): Files {
  const waiting = new Map<number, { resolve(file?: File): void; reject(error: unknown): void }>();
  let worker: Worker | undefined;
  let lastId = 0;

  function begin(): Worker {
    const made = new Worker(new URL('./filesWorker.ts', import.meta.url), { type: 'module' });
    made.onmessage = ({ data }: MessageEvent<FileAnswer>) => {
      const call = waiting.get(data.id);
      waiting.delete(data.id);
      if ('error' in data) call?.reject(data.error);
      else call?.resolve(data.file);
    };
    made.onerror = () => {
      worker = undefined;
      for (const call of waiting.values()) call.reject(new Error('Files are out of reach'));
      waiting.clear();
    };
    return made;
  }

  function ask(task: FileTask): Promise<File | undefined> {
    return new Promise((resolve, reject) => {
      const id = ++lastId;
      worker ??= begin();
      worker.postMessage({ id, task });
      waiting.set(id, { resolve, reject });
    });
  }

  return {
    read: (name) => ask({ action: 'read', name }),
    append: async (name, text) => void (await ask({ action: 'append', name, text })),
    replace: async (name, data) => void (await ask({ action: 'replace', name, data })),
    remove: async (name) => void (await ask({ action: 'remove', name })),
  };
}
