// A file is appended to in place only through a synchronous handle, which browsers offer to workers alone.

export interface AppendTask {
  id: number;
  name: string;
  text: string;
}

export interface AppendAnswer {
  id: number;
  error?: unknown;
}

interface SynchronousHandle {
  getSize(): number;
  write(data: Uint8Array, options: { at: number }): number;
  close(): void;
}

async function append({ name, text }: AppendTask): Promise<void> {
  const folder = await navigator.storage.getDirectory();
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

addEventListener('message', async ({ data }: MessageEvent<AppendTask>) => {
  const answer = (message: AppendAnswer) => postMessage(message);
  try {
    await append(data);
    answer({ id: data.id });
  } catch (error) {
    answer({ id: data.id, error });
  }
});
