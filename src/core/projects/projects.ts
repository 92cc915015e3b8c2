import { orDoubt, StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { readJsonPath } from '../json/read';

/** A photo takes minutes over a weak mobile link. */
export const pictureLimit = 10 * 60_000;

/** The new cabinet's projects and their plan pictures. The page that asks shows the failures. */
export class Projects {
  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly uploads = new Map<number, AbortController>(),
  ) {}

  /** Of kind 1, an image, or 2, a map; gives the id. */
  async createProject(name: string, kind: number): Promise<number> {
    const answer = await this.newCabinet.v3Call('projects', 'POST', { name, type: kind }).catch(orDoubt);
    const id = readJsonPath(['id'], answer, 'integer') ?? 0;
    if (id <= 0) throw new StateFailure('Project id missing');
    return id;
  }

  async uploadProjectImage(id: number, image: Blob): Promise<void> {
    // One that is still on its way would come after this one, and take its place.
    this.uploads.get(id)?.abort();
    const upload = new AbortController();
    this.uploads.set(id, upload);
    const options = { signal: upload.signal, quiet: true, timeout: pictureLimit };
    await this.newCabinet.upload(`projects/${id}/image`, 'PUT', image, options);
  }

  async deleteProjectFile(id: number, name: string): Promise<void> {
    this.uploads.get(id)?.abort();
    await this.newCabinet.v3Call(`projects/${id}/file`, 'DELETE', { file_name: name });
  }
}
