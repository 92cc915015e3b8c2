import type { Http } from '../../../platform/http';
import type { JsonMap } from '../../json/json';
import { mapsAt, readJsonPath } from '../../json/read';
import { ConnectionFailure, FormatFailure, httpStatusFailure } from '../errors';
import type { LegacyOptions, OldCabinetClient } from '../oldCabinet';
import { uploadedFileAddress } from './uploadedFiles';

/** A copy of a controller's settings that the cloud keeps. */
export interface OldBackup {
  id: number;
  comment?: string;
  /** As the cloud formats it. */
  createdAt?: string;
}

export interface BackupList {
  backups: OldBackup[];
  /** What the controller is doing with its backups. */
  status: { text?: string; comment?: string; updatedAt?: string };
}

const backupsPath = 'v1/system_backups/backup';
const transferLimit = 60_000;

/** The backups of one controller of the old cabinet. Callers show the failures. */
export class OldBackups {
  constructor(
    private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>,
    private readonly http: Http,
    private readonly systemId: number,
    /** The address of the old cabinet. */
    private readonly server: string,
  ) {}

  async list(): Promise<BackupList> {
    const answer = await this.request('GET', '', { object_id: this.systemId });
    const items = mapsAt(['backups'], answer);
    const status = (key: string) => readJsonPath(['status', key], answer, 'text') || undefined;
    return {
      backups: items.map(readBackup).filter((backup) => backup !== undefined),
      status: { text: status('status'), comment: status('comment'), updatedAt: status('updated_at') },
    };
  }

  /** The controller sends its settings a little later. */
  async create(): Promise<void> {
    await this.request('POST', '', { object_id: this.systemId });
  }

  async delete(ids: readonly number[]): Promise<void> {
    await this.request('DELETE', '', { object_id: this.systemId, backup_ids: [...ids] });
  }

  async restore(id: number): Promise<void> {
    await this.request('POST', `/${id}`, {});
  }

  /** Has the controller take its settings from the file. */
  async upload(file: File): Promise<void> {
    await this.request('POST', '/personal', { object_id: this.systemId }, { file, timeout: transferLimit });
  }

  async download(id: number): Promise<File> {
    const answer = await this.request('GET', `/${id}`, { null: '' });
    const filePath = readJsonPath(['filepath'], answer, 'text');
    if (!filePath) throw new FormatFailure('The backup has no file');
    const request = {
      url: uploadedFileAddress(this.server, filePath),
      method: 'GET',
      signal: AbortSignal.timeout(transferLimit),
    };
    const { status, bytes } = await this.fetch(request);
    if (status !== 200) throw httpStatusFailure(status);
    return new File([bytes], fileNameOf(filePath), { type: 'application/octet-stream' });
  }

  private async fetch(request: Parameters<Http>[0]): Promise<{ status: number; bytes: ArrayBuffer }> {
    try {
      const { status, body } = await this.http(request);
      return { status, bytes: await new Response(body).arrayBuffer() };
    } catch (error) {
      throw new ConnectionFailure(error);
    }
  }

  private request(method: string, subpath: string, params: JsonMap, options?: LegacyOptions): Promise<JsonMap> {
    return this.oldCabinet.legacyRequest(backupsPath + subpath, {
      method,
      params,
      version: 1,
      quiet: true,
      ...options,
    });
  }
}

function readBackup(item: JsonMap): OldBackup | undefined {
  const id = readJsonPath(['backup_id'], item, 'integer');
  const text = (key: string) => readJsonPath([key], item, 'text') || undefined;
  return id === undefined ? undefined : { id, comment: text('comment'), createdAt: text('created_at') };
}

/** The last part of the path, without characters that file names can't have. */
const fileNameOf = (filePath: string) =>
  filePath
    .split(/[\\/]/)
    .pop()!
    .replace(/[^\p{L}\p{N}._ -]/gu, '_') || 'backup.bin';
