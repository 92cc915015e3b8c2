// Browsers can change a file in place only through a synchronous handle, which they offer only in workers.

export interface FileTask {
  id: number;
  name: string;
  kind: 'append' | 'replace';
  data: string | Blob;
}

export interface FileTaskResult {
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

async function changeFile({ name, kind, data }: FileTask): Promise<void> {
  const bytes = new Uint8Array(await new Blob([data]).arrayBuffer());
  const folder = await navigator.storage.getDirectory();
  const isReplacement = kind === 'replace';
  // The old content stays until the new one is complete.
  const file = (await folder.getFileHandle(isReplacement ? `${name}.new` : name, { create: true })) as FileHandle;
  const handle = await file.createSyncAccessHandle();
  try {
    if (isReplacement) handle.truncate(0);
    handle.write(bytes, { at: handle.getSize() });
  } finally {
    handle.close();
  }
  if (isReplacement) await file.move(folder, name);
}

addEventListener('message', async ({ data }: MessageEvent<FileTask>) => {
  const report = (message: FileTaskResult) => postMessage(message);
  try {
    await changeFile(data);
    report({ id: data.id });
  } catch (error) {
    report({ id: data.id, error });
  }
});
