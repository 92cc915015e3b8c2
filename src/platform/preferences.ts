/** Small values kept on the device. A read gives undefined for "absent" and fails for "unreadable". */
export interface Preferences {
  readText(key: string): Promise<string | undefined>;
  readInteger(key: string): Promise<number | undefined>;
  readFlag(key: string): Promise<boolean | undefined>;
  readTexts(key: string): Promise<string[] | undefined>;
  write(key: string, value: string | number | boolean | string[]): Promise<void>;
  remove(key: string): Promise<void>;
}
