/** Enciphered texts. A read gives undefined for "absent" and fails for "unreadable". */
export interface SecureStore {
  read(key: string): Promise<string | undefined>;
  write(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}
