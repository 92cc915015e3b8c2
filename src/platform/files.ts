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
