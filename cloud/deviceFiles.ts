import { getOrCreate } from './getOrCreate';
import type { Home } from './home';

export type FileKind = 'backups' | 'photos';
export interface DeviceFile {
  id: number;
  name: string;
  /** In seconds. */
  created_at: number;
  bytes: Uint8Array<ArrayBuffer>;
}

const filesByHome = new WeakMap<Home, Map<string, DeviceFile[]>>();

/** The backups or photos that the cloud keeps for an object. */
export const filesOf = (home: Home, kind: FileKind, id: number): DeviceFile[] =>
  getOrCreate(
    getOrCreate(filesByHome, home, () => new Map<string, DeviceFile[]>()),
    `${kind}/${id}`,
    () => [],
  );

export function addFile(home: Home, kind: FileKind, id: number, name: string, bytes: DeviceFile['bytes'], age = 0) {
  const files = filesOf(home, kind, id);
  const lastId = Math.max(0, ...files.map((file) => file.id));
  files.push({ id: lastId + 1, name, created_at: Math.floor(Date.now() / 1000) - age, bytes });
}
