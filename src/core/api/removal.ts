import type { JsonMap, ReadonlyJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { typeCode } from '../model/typeCode';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';
import type { Access } from './access';
import { failureCode, notFound, StateFailure } from './errors';
import type { NewCabinetClient } from './newCabinet';
import type { OldCabinetClient } from './oldCabinet';

interface Removable {
  readonly json: ReadonlyJsonMap;
}

/** Answers that only the object model has. */
export interface RemovalRules {
  /** New cabinet: whether the user may remove the object. */
  isRemovable(object: Removable): boolean;
  /** Old cabinet: whether the object is a programme of a controller. */
  isProgramme(object: Removable): boolean | Promise<boolean>;
}

/** Removes objects from the account, and notifies the lists that hold them. */
export class Removal {
  private readonly listeners = new Set<(id: number) => void>();

  constructor(
    private readonly access: Access,
    private readonly newCabinet: NewCabinetClient,
    private readonly oldCabinet: OldCabinetClient,
    private readonly rules: RemovalRules,
  ) {}

  /** Deletes a controller, device or programme. */
  deleteObject(object: Removable): Promise<JsonMap> {
    const id = idOf(object);
    const request = this.access.cabinet === 'old' ? this.deleteInOldCabinet(object) : this.deleteInNewCabinet(object);
    return this.announceDeletion([id], request);
  }

  /** Devices and programmes of the new cabinet. Controllers are deleted one by one. */
  async deleteObjects(objects: readonly Removable[]): Promise<JsonMap> {
    if (objects.some((object) => isSystem(object) || !this.rules.isRemovable(object))) throw notRemovable();
    return objects.length ? this.deleteByIds(objects.map(idOf)) : {};
  }

  /** New cabinet: gives up an object that someone else shares with the user. An own object would be deleted. */
  async refuse(object: Removable): Promise<void> {
    const sharing = readJsonPath(['access', 'sharing'], object.json, 'integer') ?? -1;
    if (ownSharing.includes(sharing)) throw new StateFailure('Own objects are not refused');
    await this.deleteByIds([idOf(object)]);
  }

  /** Called with the id of each object that has just been removed. */
  onDeleted(listener: (id: number) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private deleteByIds(ids: number[]): Promise<JsonMap> {
    const request = this.newCabinet.v3Call('objects', 'DELETE', { ids });
    return this.announceDeletion(ids, request);
  }

  private async deleteInNewCabinet(object: Removable): Promise<JsonMap> {
    if (!this.rules.isRemovable(object)) throw notRemovable();
    const id = idOf(object);
    if (isSystem(object)) return this.newCabinet.v3Call('devices/delete_system', 'POST', { id });
    return this.newCabinet.v3Call('objects', 'DELETE', { ids: [id] });
  }

  private async deleteInOldCabinet(object: Removable): Promise<JsonMap> {
    const path = (await this.rules.isProgramme(object)) ? 'task/delete_program_3x_system' : 'objects/delete_objects';
    return this.oldCabinet.legacyRequest(path, { params: { id_objects: [idOf(object)] } });
  }

  /** An object that is gone counts as deleted: the answer to an earlier deletion may have been lost. */
  private async announceDeletion(ids: number[], request: Promise<JsonMap>): Promise<JsonMap> {
    let answer: JsonMap = {};
    try {
      answer = await request;
    } catch (failure) {
      // The dialog that asked stays open after a change of account, so it needs a failure to show.
      if (failure instanceof StaleAnswer) throw new StateFailure(translate('Connection changed'));
      if (failureCode(failure) !== notFound) throw failure;
      if (ids.length > 1) {
        // The others may still exist.
        for (const id of ids) await this.deleteByIds([id]);
        return answer;
      }
    }
    for (const id of ids) for (const listener of this.listeners) listener(id);
    return answer;
  }
}

/** "access.sharing" of the user's own objects: shared with nobody, or with others. */
const ownSharing = [0, 1];

const notRemovable = () => new StateFailure('Object is not removable');

function idOf({ json }: Removable): number {
  return readJsonPath(['id'], json, 'integer') ?? -1;
}

function isSystem({ json }: Removable): boolean {
  return typeCode(readJsonPath(['type'], json, 'integer') ?? -1).isSystem;
}
