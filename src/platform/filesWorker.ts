// Browsers can change a file in place only through a synchronous handle, which they offer only in workers.

export interface FileTask {
  id: number;
  name: string;
  kind: 'append' | 'replace';
  data: string | Blob;
}

export interface FileAnswer {
  id: number;
  error?: unknown;
}

interface SynchronousHandle {
  getSize(): number;
  truncate(size: number): void;
  write(data: Uint8Array, options: { at: number }): number;
  close(): void;
}

type FileHandle = FileSystemFileHandle & {
  createSyncAccessHandle(): Promise<SynchronousHandle>;
  move(folder: FileSystemDirectoryHandle, name: string): Promise<void>;
};

async function change({ name, kind, data }: FileTask): Promise<void> {
  const bytes = new Uint8Array(await new Blob([data]).arrayBuffer());
  const folder = await navigator.storage.getDirectory();
  const isNew = kind === 'replace';
  // The old content stays until the new one is complete.
  const file = (await folder.getFileHandle(isNew ? `${name}.new` : name, { create: true })) as FileHandle;
  const handle = await file.createSyncAccessHandle();
  try {
    if (isNew) handle.truncate(0);
    handle.write(bytes, { at: handle.getSize() });
  } finally {
    handle.close();
  }
  if (isNew) await file.move(folder, name);
}

addEventListener('message', async ({ data }: MessageEvent<FileTask>) => {
  const answer = (message: FileAnswer) => postMessage(message);
  try {
    await change(data);
    answer({ id: data.id });
  } catch (error) {
    answer({ id: data.id, error });
  }
});
