/** Small values kept on the device. Reading gives undefined if the value is absent, and fails if it is unreadable. */
export interface Preferences {
  readText(key: string): Promise<string | undefined>;
  readInteger(key: string): Promise<number | undefined>;
  readFlag(key: string): Promise<boolean | undefined>;
  readTexts(key: string): Promise<string[] | undefined>;
  write(key: string, value: string | number | boolean | string[]): Promise<void>;
  remove(key: string): Promise<void>;
  /** Calls `listener` when another window of the browser has changed the value. A phone has no other window. */
  onChangeElsewhere(key: string, listener: () => void): void;
}

/** The device's own key-value store, which holds only strings. */
export interface TextStore {
  read(key: string): string | null | undefined | Promise<string | null | undefined>;
  write(key: string, text: string): unknown;
  remove(key: string): unknown;
  onChangeElsewhere?(listener: (key: string | null) => void): void;
}

/** Stores strings as they are, and all other values as JSON. */
export function preferencesIn(store: TextStore): Preferences {
  async function readText(key: string): Promise<string | undefined> {
    return (await store.read(key)) ?? undefined;
  }
  async function readJson<T>(key: string, isExpected: (value: unknown) => boolean): Promise<T | undefined> {
    const text = await readText(key);
    if (text === undefined) return undefined;
    const value: unknown = JSON.parse(text);
    if (!isExpected(value)) throw new TypeError(`"${key}" holds a value of another type`);
    return value as T;
  }
  return {
    readText,
    readInteger: (key) => readJson(key, (value) => Number.isSafeInteger(value)),
    readFlag: (key) => readJson(key, (value) => typeof value === 'boolean'),
    readTexts: (key) =>
      readJson(key, (value) => Array.isArray(value) && value.every((text) => typeof text === 'string')),
    async write(key, value) {
      await store.write(key, typeof value === 'string' ? value : JSON.stringify(value));
    },
    async remove(key) {
      await store.remove(key);
    },
    onChangeElsewhere: (key, listener) => store.onChangeElsewhere?.((changedKey) => changedKey === key && listener()),
  };
}

export function memoryPreferences(): Preferences {
  const texts = new Map<string, string>();
  return preferencesIn({
    read: (key) => texts.get(key),
    write: (key, text) => texts.set(key, text),
    remove: (key) => texts.delete(key),
  });
}

export function browserPreferences(): Preferences {
  return preferencesIn({
    read: (key) => localStorage.getItem(key),
    write: (key, text) => localStorage.setItem(key, text),
    remove: (key) => localStorage.removeItem(key),
    onChangeElsewhere: (listener) => addEventListener('storage', ({ key }) => listener(key)),
  });
}
