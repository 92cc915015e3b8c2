import { orDoubt, StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { readJsonPath } from '../json/read';

/** A photo takes minutes over a weak mobile link. */
export const pictureLimit = 10 * 60_000;

/** The new cabinet's projects and their plan pictures. The page that asks shows the failures. */
export class Projects {
  constructor(private readonly newCabinet: NewCabinetClient) {}

  /** Of kind 1, an image, or 2, a map; gives the id. */
  async createProject(name: string, kind: number): Promise<number> {
    const answer = await this.newCabinet.v3Call('projects', 'POST', { name, type: kind }).catch(orDoubt);
    const id = readJsonPath(['id'], answer, 'integer') ?? 0;
    if (id <= 0) throw new StateFailure('Project id missing');
    return id;
  }

  async uploadProjectImage(id: number, image: Blob): Promise<void> {
    await this.newCabinet.upload(`projects/${id}/image`, 'PUT', image, { quiet: true, timeout: pictureLimit });
  }

  async deleteProjectFile(id: number, name: string): Promise<void> {
    await this.newCabinet.v3Call(`projects/${id}/file`, 'DELETE', { file_name: name });
  }
}
