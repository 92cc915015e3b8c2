import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { setJsonAtPath } from '../json/write';
import { classifyAnswer, errorCodes, FormatFailure } from './errors';
import type { LegacyOptions } from './oldCabinet';

export interface ListPage {
  /** The index of the first item, from 0. */
  start?: number;
  amount?: number;
  search?: string;
  /** Further parameters of the list. */
  filter?: JsonMap;
  quiet?: LegacyOptions['quiet'];
  /** Fails if the answer has no list. Otherwise the list is taken as empty. */
  needsList?: boolean;
}

/** For a big plan over a slow connection. */
const uploadLimit = 10 * 60_000;

type Request = (path: string, options?: LegacyOptions) => Promise<JsonMap>;

/** The named calls of the old cabinet. They return JSON; records are made from it elsewhere. */
export abstract class OldCalls {
  readonly projects = new OldProjects((path, options) => this.legacyRequest(path, options));

  abstract legacyRequest(path: string, options?: LegacyOptions): Promise<JsonMap>;

  /** Loads one page of any list. */
  async legacyListItems(path: string, page: ListPage = {}): Promise<JsonMap[]> {
    const { start, amount, search, filter, quiet, needsList } = page;
    const params: JsonMap = { ...filter };
    if (start !== undefined) params.list_raraz = start;
    if (amount !== undefined) params.list_amount = amount;
    if (search !== undefined) params.search_text = search;
    const answer = await this.legacyRequest(path, { params, quiet });
    const list = answer.list ?? answer.devices;
    // The cloud doesn't mark every refusal by "success".
    if (!list && errorCodes(answer).length) throw classifyAnswer(answer);
    if (!list && needsList) throw new FormatFailure('Expected a list in response');
    return mapsOrBlanks(list);
  }

  getObject(id: number): Promise<JsonMap> {
    return this.legacyRequest('objects/get_object', { params: { id_object: id }, quiet: 'exceptSessionEnd' });
  }

  /** For an object known only by its number within its controller. */
  getObjectByLocalId(
    systemId: number | undefined,
    localId: number | undefined,
    options: LegacyOptions,
  ): Promise<JsonMap> {
    const params = { id_system: systemId ?? null, local_id: localId ?? null };
    return this.legacyRequest('objects/get_object_by_local_id', { params, ...options });
  }

  /** How many controllers the account has, and how many of them are offline. */
  async systemsSummary(): Promise<{ count?: number; offline?: number }> {
    const answer = await this.legacyRequest('user/info_about_systems', { quiet: 'exceptSessionEnd' });
    return {
      count: readJsonPath(['count'], answer, 'integer'),
      offline: readJsonPath(['count_offline'], answer, 'integer'),
    };
  }

  uploadImage(file: File, signal?: AbortSignal): Promise<JsonMap> {
    return this.legacyRequest('upload/image', { file, signal, quiet: true, timeout: uploadLimit });
  }

  /** Changes keys such as "alert_to_mail", either to the same values for all controllers or to those of each one. */
  async changeSystemsAlert(systemIds: number[], changes: JsonMap | ((id: number) => JsonMap)): Promise<void> {
    const changesOf = typeof changes === 'function' ? changes : () => changes;
    const list = systemIds.map((id) => ({ id_system: id, ...changesOf(id) }));
    await this.legacyRequest('objects/change_systems_alert', { params: { list }, quiet: true });
  }

  /** Saves app settings with an object, such as the period of its charts. */
  async setMobileConfig(id: number, config: JsonMap): Promise<void> {
    const params = { id_object: id, mobile_config: config };
    await this.legacyRequest('objects/set_mobile_config', { params, quiet: true });
  }

  /** Removes controllers from the user's lists, or puts them back. The cloud may answer with a token. */
  async setSystemsHidden(systemIds: number[], isHidden: boolean): Promise<string | undefined> {
    const params = { id_systems: systemIds, is_hidden: isHidden };
    const answer = await this.legacyRequest('v1/systems/edit_systems_hidden', { method: 'PUT', params, version: 1 });
    return readJsonPath(['token'], answer, 'text');
  }

  /** Loads the objects that can receive the heat request of a programme, with their names. */
  async heatRequestReceivers(programmeId: number): Promise<JsonMap[]> {
    const options = { method: 'GET', params: { object_id: programmeId }, version: 1 } as const;
    const { receivers } = await this.legacyRequest('v1/task/get_heat_request_receivers', options);
    if (!Array.isArray(receivers)) return [];
    if (!receivers.every(isJsonMap)) throw new FormatFailure('A receiver is no object');
    for (const receiver of receivers) setJsonAtPath(receiver, ['config', 'name'], receiver.name ?? null);
    return receivers;
  }

  /** Devices with a low battery. */
  getDischargedDevices(): Promise<JsonMap> {
    return this.legacyRequest('v1/objects/get_discharged_devices', { version: 1, quiet: true });
  }
}

/** The old cabinet's projects. The calling page shows the failures. */
export class OldProjects {
  constructor(private readonly request: Request) {}

  getMain(): Promise<JsonMap> {
    return this.request('projects/get_main_project', { quiet: true });
  }

  get(id: number): Promise<JsonMap> {
    return this.request('projects/get_project', { params: { id_project: id }, quiet: true });
  }

  /** The names of the existing projects among these, by id. */
  async names(ids: readonly number[]): Promise<ReadonlyMap<number, string>> {
    if (!ids.length) return new Map();
    const params = { id_project: [...ids] };
    const { list } = await this.request('projects/get_projects_from_id_project', { params, quiet: true });
    const namesById = mapsOrBlanks(list).map(
      (json) => [readJsonPath(['id'], json, 'integer') ?? -1, readJsonPath(['name'], json, 'text') ?? ''] as const,
    );
    return new Map(namesById);
  }

  /** Creates a project, or replaces the one with this id. Resolves to its id. */
  async set(id: number | undefined, data: JsonMap): Promise<number> {
    const params = id === undefined ? data : { id_project: id, ...data };
    const answer = await this.request('projects/set_project', { params, inParts: true, quiet: true });
    const projectId = readJsonPath(['id_project'], answer, 'integer');
    if (projectId === undefined) throw new FormatFailure('Project id missing');
    return projectId;
  }

  async change(id: number, data: JsonMap): Promise<void> {
    const params = { id_project: id, ...data };
    await this.request('projects/change_project_data', { params, inParts: true, quiet: true });
  }

  async rename(id: number, name: string): Promise<void> {
    await this.request('projects/change_project_name', { params: { id_project: id, name }, quiet: true });
  }

  async changeType(id: number, type: number): Promise<void> {
    await this.request('projects/change_project_type', { params: { id_project: id, type }, quiet: true });
  }

  async makeMain(id: number): Promise<void> {
    const params = { id_project: id };
    await this.request('projects/change_main_project', { params, inParts: true, quiet: true });
  }

  /** @param quiet the caller shows why it was refused */
  async delete(id: number, quiet?: boolean): Promise<void> {
    await this.request('projects/delete_project', { params: { id_project: id }, quiet });
  }
}

/** Items that aren't maps become empty ones. */
function mapsOrBlanks(list: Json | undefined): JsonMap[] {
  const items = list ?? [];
  if (!Array.isArray(items)) throw new FormatFailure('Expected a list in response');
  return items.map((item) => (isJsonMap(item) ? item : {}));
}
