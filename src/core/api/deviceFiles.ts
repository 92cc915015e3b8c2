import { isJsonMap, type Json } from '../json/json';
import { readJsonPath } from '../json/read';
import { readJson } from './answers';
import { StateFailure } from './errors';
import type { NewCabinetClient } from './newCabinet';

/** Backups are a controller's settings; photos come from cameras. */
export type DeviceFileKind = 'backups' | 'photos';

export interface DeviceFile {
  id: number;
  name: string;
  /** In seconds since 1970. */
  createdAt: number;
}

type Client = Pick<NewCabinetClient, 'v3Call' | 'download' | 'upload'>;

const restoreLimit = 120_000;

/** The files that the cloud keeps for a device of the new cabinet. Callers show the failures. */
export class DeviceFiles {
  constructor(private readonly newCabinet: Client) {}

  /** Newest first. */
  async list(deviceId: number, kind: DeviceFileKind): Promise<DeviceFile[]> {
    const answer = await this.newCabinet.v3Call(`devices/${deviceId}/${kind}`, 'GET');
    return (readJsonPath([kind], answer, 'list') ?? [])
      .map(readFile)
      .filter((file) => file !== undefined)
      .toSorted((one, other) => other.createdAt - one.createdAt);
  }

  async download(deviceId: number, kind: DeviceFileKind, fileId: number): Promise<Uint8Array<ArrayBuffer>> {
    const { bytes } = await this.newCabinet.download(`devices/${deviceId}/${kind}/${fileId}`, undefined, {
      quiet: true,
    });
    return bytes;
  }

  async delete(deviceId: number, kind: DeviceFileKind, fileId: number): Promise<void> {
    await this.newCabinet.v3Call(`devices/${deviceId}/${kind}/${fileId}`, 'DELETE');
  }

  /** Has the controller take its settings from the file. Resolves to the id of that command, if the cloud sends one. */
  async restore(deviceId: number, file: File): Promise<string | undefined> {
    if (!isBackupFile(file)) throw new StateFailure('Expected non-empty .bin file');
    const form = new FormData();
    form.set('file', new File([file], file.name, { type: 'application/octet-stream' }));
    const options = { quiet: true, timeout: restoreLimit };
    const { bytes } = await this.newCabinet.upload(`devices/${deviceId}/restore_upload`, 'POST', form, options);
    const { command_id: commandId } = readJson({ status: 200, headers: new Headers(), bytes });
    return commandId == null || commandId === '' ? undefined : String(commandId);
  }
}

export const isBackupFile = ({ name, size }: Pick<File, 'name' | 'size'>) => size > 0 && /\.bin$/i.test(name);

function readFile(item: Json): DeviceFile | undefined {
  if (!isJsonMap(item) || typeof item.id !== 'number' || typeof item.created_at !== 'number') return undefined;
  const name = typeof item.name === 'string' ? item.name : '';
  return { id: Math.trunc(item.id), name, createdAt: Math.trunc(item.created_at) };
}
