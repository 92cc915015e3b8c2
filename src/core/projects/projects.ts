import { rethrowAsDoubt, StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { readJsonPath } from '../json/read';
import { type PictureUploads, replaceUpload } from './pictureUploads';

/** A photo takes minutes over a weak mobile connection. */
export const pictureTimeout = 10 * 60_000;

/** The new cabinet's requests for projects and their plan pictures. The calling page shows the failures. */
export class Projects {
  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly uploads: PictureUploads = new Map(),
  ) {}

  /** Returns the id. `kind` is 1 for a picture, 2 for a map. */
  async createProject(name: string, kind: number): Promise<number> {
    const answer = await this.newCabinet.v3Call('projects', 'POST', { name, type: kind }).catch(rethrowAsDoubt);
    const id = readJsonPath(['id'], answer, 'integer') ?? 0;
    if (id <= 0) throw new StateFailure('Project id missing');
    return id;
  }

  async uploadProjectImage(id: number, image: Blob): Promise<void> {
    const options = { signal: replaceUpload(this.uploads, id), quiet: true, timeout: pictureTimeout };
    await this.newCabinet.upload(`projects/${id}/image`, 'PUT', image, options);
  }

  async deleteProjectFile(id: number, name: string): Promise<void> {
    this.uploads.get(id)?.abort();
    await this.newCabinet.v3Call(`projects/${id}/file`, 'DELETE', { file_name: name });
  }
}
