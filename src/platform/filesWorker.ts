// A file is appended to in place only through a synchronous handle, which browsers offer to workers alone. It refuses a
// second window, so everything happens under a lock that the windows share.

export type FileTask =
  | { action: 'read' | 'remove'; name: string }
  | { action: 'append'; name: string; text: string }
  | { action: 'replace'; name: string; data: string | Blob };

export type FileAnswer = { id: number; file?: File } | { id: number; error: unknown };

interface SynchronousHandle {
  getSize(): number;
  write(data: Uint8Array, options: { at: number }): number;
  close(): void;
}

async function absentAsUndefined<T>(work: Promise<T>): Promise<T | undefined> {
  try {
    return await work;
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotFoundError') return undefined;
    throw error;
  }
}

async function read(folder: FileSystemDirectoryHandle, name: string): Promise<File> {
  const file = await (await folder.getFileHandle(name)).getFile();
  // A copy: the file itself can't be read any more once it has changed.
  return new File([await file.arrayBuffer()], name, { lastModified: file.lastModified });
}

async function append(folder: FileSystemDirectoryHandle, name: string, text: string): Promise<void> {
  const file = (await folder.getFileHandle(name, { create: true })) as FileSystemFileHandle & {
    createSyncAccessHandle(): Promise<SynchronousHandle>;
  };
  const handle = await file.createSyncAccessHandle();
  try {
    handle.write(new TextEncoder().encode(text), { at: handle.getSize() });
  } finally {
    handle.close();
  }
}

/** The old content stays until the new one is complete. */
async function replace(folder: FileSystemDirectoryHandle, name: string, data: string | Blob): Promise<void> {
  const stream = await (await folder.getFileHandle(name, { create: true })).createWritable();
  await stream.write(data);
  await stream.close();
}

async function perform(task: FileTask): Promise<File | undefined> {
  const folder = await navigator.storage.getDirectory();
  if (task.action === 'read') return absentAsUndefined(read(folder, task.name));
  if (task.action === 'append') await append(folder, task.name, task.text);
  else if (task.action === 'replace') await replace(folder, task.name, task.data);
  else await absentAsUndefined(folder.removeEntry(task.name));
  return undefined;
}

addEventListener('message', async ({ data: { id, task } }: MessageEvent<{ id: number; task: FileTask }>) => {
  const answer = (message: FileAnswer) => postMessage(message);
  try {
    answer({ id, file: await navigator.locks.request(`file ${task.name}`, () => perform(task)) });
  } catch (error) {
    answer({ id, error });
  }
});
