/** The app's own files. One thing at a time happens to a file. */
export interface Files {
  /** Text, size and date; undefined when there is no such file. */
  read(name: string): Promise<File | undefined>;
  append(name: string, text: string): Promise<void>;
  replace(name: string, data: string | Blob): Promise<void>;
  remove(name: string): Promise<void>;
}
