import type { Files } from '../../platform/files';
import { isJsonMap, type Json } from '../json/json';

const escape = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

/** The catalog documents stored on the device: the current one and earlier versions for each pointer. */
export class CatalogStore {
  constructor(private readonly files: Files) {}

  currentDocument(pointer: string): Promise<string | undefined> {
    return this.read(keyOf(pointer));
  }

  /** The content hash of the built-in catalog at the time when the current document was stored. */
  builtInHashWhenStored(pointer: string): Promise<string | undefined> {
    return this.read(`${keyOf(pointer)}.bundled`);
  }

  async versions(pointer: string): Promise<string[]> {
    const list = parseFile((await this.read(`${keyOf(pointer)}.versions`)) ?? '[]');
    return Array.isArray(list) ? list.filter((version) => typeof version === 'string') : [];
  }

  async version(pointer: string, hash: string): Promise<string | undefined> {
    const text = await this.read(versionKey(pointer, hash));
    if (text !== undefined) return text;
    const current = await this.currentDocument(pointer);
    return current !== undefined && hashOf(current) === hash ? current : undefined;
  }

  /** Stores a document as the channel's current one, and keeps the previous one as a version. */
  async keepCurrent(pointer: string, text: string, builtIn: string): Promise<void> {
    const previousText = await this.currentDocument(pointer);
    const previousHash = previousText === undefined ? undefined : hashOf(previousText);
    const hash = hashOf(text);
    if (previousText !== undefined && previousHash && previousHash !== hash)
      await this.write(versionKey(pointer, previousHash), previousText);
    await this.addVersions(pointer, previousHash, hash);
    await this.write(keyOf(pointer), text);
    await this.write(`${keyOf(pointer)}.bundled`, builtIn);
  }

  async keepVersion(pointer: string, hash: string, text: string): Promise<void> {
    await this.write(versionKey(pointer, hash), text);
    await this.addVersions(pointer, hash);
  }

  async remove(pointer: string, hash: string): Promise<void> {
    const current = await this.currentDocument(pointer);
    if (current !== undefined && hashOf(current) === hash) {
      await this.removeFile(keyOf(pointer));
      await this.removeFile(`${keyOf(pointer)}.bundled`);
    }
    await this.removeFile(versionKey(pointer, hash));
    await this.writeVersions(
      pointer,
      (await this.versions(pointer)).filter((version) => version !== hash),
    );
  }

  private async addVersions(pointer: string, ...hashes: (string | undefined)[]): Promise<void> {
    const versions = await this.versions(pointer);
    await this.writeVersions(pointer, [...new Set([...versions, ...hashes.filter((hash) => hash !== undefined)])]);
  }

  private writeVersions(pointer: string, versions: readonly string[]): Promise<void> {
    return this.write(`${keyOf(pointer)}.versions`, JSON.stringify(versions));
  }

  private async read(name: string): Promise<string | undefined> {
    return (await this.files.read(name))?.text();
  }

  private async write(name: string, text: string): Promise<void> {
    try {
      await this.files.replace(name, text);
    } catch (error) {
      throw new Error('Catalog cache write failed', { cause: error });
    }
  }

  private async removeFile(name: string): Promise<void> {
    try {
      await this.files.remove(name);
    } catch (error) {
      throw new Error('Catalog cache removal failed', { cause: error });
    }
  }
}

const keyOf = (pointer: string) => `schema.catalog.front1.${escape(pointer)}`;
const versionKey = (pointer: string, hash: string) => `${keyOf(pointer)}.version.${escape(hash)}`;

/** The content hash in a document, read without validating the rest. Undefined if it can't be parsed. */
export function hashOf(text: string): string | undefined {
  const document = parseFile(text);
  const revision = isJsonMap(document) ? document.revision : undefined;
  const hash = isJsonMap(revision) ? revision.contentHash : undefined;
  return typeof hash === 'string' ? hash : undefined;
}

/** Undefined for a damaged file: the app may have been closed while it was written. */
function parseFile(text: string): Json | undefined {
  try {
    return JSON.parse(text) as Json;
  } catch {
    return undefined;
  }
}
