/** Encrypted texts. Reading gives undefined if the entry is absent, and fails if it is unreadable. */
export interface SecureStore {
  read(key: string): Promise<string | undefined>;
  write(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * Holds the texts unencrypted in memory, so they last only as long as this object.
 */
export function memorySecureStore(): SecureStore {
  const texts = new Map<string, string>();
  return {
    read: async (key) => texts.get(key),
    write: async (key, text) => void texts.set(key, text),
    remove: async (key) => void texts.delete(key),
  };
}

/** Encrypts with a key that the browser keeps and never reveals. */
export function browserSecureStore(): SecureStore {
  return {
    async read(name) {
      // One transaction reads both, so entry and key belong to the same state of the database.
      // Decryption waits until it is over, because a transaction ends by itself while other work
      // is awaited.
      const { entry, key } = await transact(['texts', 'keys'], 'readonly', (store) => {
        const entryRequest: IDBRequest<Entry | undefined> = store('texts').get(name);
        const keyRequest: IDBRequest<CryptoKey | undefined> = store('keys').get('key');
        return () => ({ entry: entryRequest.result, key: keyRequest.result });
      });
      // An absent entry is a normal result even when no key exists yet; an entry without its key
      // is an error, as nothing can decrypt it.
      if (!entry) return undefined;
      if (!key) throw new Error(`The key of "${name}" is lost`);
      // AES-GCM also authenticates: decryption fails, rather than giving wrong text, if the data,
      // the `iv` or the name differs from what was encrypted.
      return new TextDecoder().decode(await crypto.subtle.decrypt(cipher(name, entry.iv), key, entry.data));
    },
    async write(name, text) {
      // AES-GCM must not use an `iv` twice with the same key, so each write draws a new one, even
      // for the same name and text.
      const iv = crypto.getRandomValues(new Uint8Array(12));
      // The first write creates the key, and later ones reuse it. Key and ciphertext are ready
      // before the writing transaction opens, since it wouldn't stay open during the encryption.
      const key = (await storedKey()) ?? (await makeKey());
      const data = await crypto.subtle.encrypt(cipher(name, iv), key, new TextEncoder().encode(text));
      // The `iv` is stored with its data in a single record, so an overwrite can't leave one
      // without the other.
      await requestFrom('texts', 'readwrite', (store) => store.put({ iv, data } satisfies Entry, name));
    },
    async remove(name) {
      // The key stays, because the other entries depend on it.
      await requestFrom('texts', 'readwrite', (store) => store.delete(name));
    },
  };
}

interface Entry {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

/** Ties the data to the entry's name: a copy under another name can't be decrypted. */
function cipher(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(name) };
}

function storedKey(): Promise<CryptoKey | undefined> {
  return requestFrom('keys', 'readonly', (store) => store.get('key'));
}

async function makeKey(): Promise<CryptoKey> {
  // `false` makes the key non-extractable: IndexedDB can store the key object, but scripts can't
  // export its bytes.
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  try {
    // `add` fails if a key is already there, where `put` would replace it and make everything
    // encrypted with the earlier key unreadable.
    await requestFrom('keys', 'readwrite', (store) => store.add(key, 'key'));
    return key;
  } catch (error) {
    // Another window may have stored a key first; that one counts.
    const otherKey = await storedKey();
    // With no key in the store, `add` failed for some other reason, so its error is passed on.
    if (!otherKey) throw error;
    return otherKey;
  }
}

type StoreName = 'keys' | 'texts';

function requestFrom<T>(
  name: StoreName,
  mode: IDBTransactionMode,
  makeRequest: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  // The result is read through a function because the request has none yet when it is made.
  return transact([name], mode, (store) => {
    const request = makeRequest(store(name));
    return () => request.result;
  });
}

/** Makes several requests in one transaction. `makeRequests` returns a function that reads their results. */
async function transact<T>(
  names: StoreName[],
  mode: IDBTransactionMode,
  makeRequests: (store: (name: StoreName) => IDBObjectStore) => () => T,
): Promise<T> {
  const database = await openDatabase();
  try {
    return await new Promise((resolve, reject) => {
      const transaction = database.transaction(names, mode);
      const readResults = makeRequests((name) => transaction.objectStore(name));
      // Waits for the whole transaction, not just the requests, so a finished write has really
      // been committed.
      transaction.oncomplete = () => resolve(readResults());
      // A failed request aborts its transaction, so this handler covers request errors as well as
      // a failed commit.
      transaction.onabort = () => reject(transaction.error);
    });
  } finally {
    // A connection left open would block a later upgrade of the database's version.
    database.close();
  }
}

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('secure', 1);
    // Runs only where the database doesn't exist yet, as the version is 1. Another store would
    // need a higher version, or existing databases would lack it.
    request.onupgradeneeded = () => {
      request.result.createObjectStore('keys');
      request.result.createObjectStore('texts');
    };
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
