import { ServerFailure } from '../../api/errors';
import type { LegacyOptions, OldCabinetClient } from '../../api/oldCabinet';
import type { JsonMap } from '../../json/json';
import { ObjectRecord } from '../../model/old/records/objectRecord';
import { type AccessTarget, isOwnTarget, readTrustedUser, type TrustedUser } from '../../model/old/trustedUser';

const usersPerPage = 40;
const projectUsersPerPage = 50;

export interface TrustedUsersPage {
  users: readonly TrustedUser[];
  /** The start of the next page; undefined on the last one. */
  next: number | undefined;
}

/** The old cabinet's requests for trusted users and their access rights. The caller shows the failures. */
export class OldSharing {
  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest' | 'legacyListItems'>) {}

  trustedUsers(start = 0, amount = usersPerPage): Promise<TrustedUsersPage> {
    return this.page('user/get_friendly_users', {}, start, amount);
  }

  /** The user becomes trusted after accepting. */
  async invite(email: string, message: string): Promise<void> {
    await this.send('user/set_request_for_add_friendly_user', { email: email.trim(), message });
  }

  /** Also takes back all access rights of the user. */
  async remove(userId: number): Promise<void> {
    await this.send('user/delete_friendly_user', { id_user: userId });
  }

  async rename(userId: number, alias: string): Promise<void> {
    const params = { alias, friend_id: String(userId) };
    await this.send('v1/users/edit_friendly_users_alias', params, { method: 'PUT', version: 1 });
  }

  /** The users with access to an object, all at once, or to a project, page by page. */
  async usersOf(target: AccessTarget, start = 0): Promise<TrustedUsersPage> {
    if (!(target instanceof ObjectRecord))
      return this.page('projects/list_project_users', { id_project: target.projectId }, start, projectUsersPerPage);
    const list = await this.oldCabinet.legacyListItems('objects/list_object_users', {
      filter: { id_object: target.id },
    });
    return { users: usersIn(list), next: undefined };
  }

  /** Gives users access. `level` counts only for objects. */
  async grant(userIds: readonly number[], target: AccessTarget, level: 'read' | 'full' = 'read'): Promise<void> {
    if (target instanceof ObjectRecord) {
      const right = { id_object: target.id, security: level === 'full' ? 'x' : 'r' };
      const data = userIds.map((id_user) => ({ id_user, ...right }));
      return this.sendAll('objects/set_objects_security_for_users', data);
    }
    const data = userIds.map((id_user) => ({ id_user, id_project: target.projectId, security: 'rwx' }));
    await this.sendAll('projects/set_project_security_for_user', data);
  }

  /** Gives users read access to a project's objects. Users who already have access to an object keep their level. */
  async grantObjects(userIds: readonly number[], objects: readonly ObjectRecord[]): Promise<void> {
    const data = await Promise.all(
      objects.map(async (object) => {
        const idsWithAccess = new Set((await this.usersOf(object)).users.map(({ id }) => id));
        const newIds = userIds.filter((id) => !idsWithAccess.has(id));
        return newIds.map((id_user) => ({ id_user, id_object: object.id, security: 'r' }));
      }),
    );
    await this.sendAll('objects/set_objects_security_for_users', data.flat());
  }

  /**
   * Takes back a user's access to the objects of a project, and then to the project, even if the cloud refuses the
   * first. Without an answer, the person stays in the project's list, so that the user can try again.
   */
  async revoke(userId: number, target: AccessTarget): Promise<void> {
    const revokeObjects = (objects: readonly { id: number }[]) => {
      const data = objects.map(({ id }) => ({ id_user: userId, id_object: id }));
      return this.sendAll('objects/remove_objects_from_users', data);
    };
    if (target instanceof ObjectRecord) return revokeObjects([target]);
    const refusal = await revokeObjects(target.objects.filter(isOwnTarget)).catch((failure: unknown) => {
      if (failure instanceof ServerFailure) return failure;
      throw failure;
    });
    await this.send('projects/remove_project_from_user', { id_user: userId, id_project: target.projectId });
    if (refusal) throw refusal;
  }

  private async sendAll(path: string, data: JsonMap[]): Promise<void> {
    if (data.length) await this.send(path, { data });
  }

  private async send(path: string, params: JsonMap, options?: LegacyOptions): Promise<void> {
    await this.oldCabinet.legacyRequest(path, { ...options, params, quiet: true });
  }

  private async page(path: string, filter: JsonMap, start: number, amount: number): Promise<TrustedUsersPage> {
    const list = await this.oldCabinet.legacyListItems(path, { start, amount, filter });
    return { users: usersIn(list), next: list.length < amount ? undefined : start + list.length };
  }
}

const usersIn = (list: readonly JsonMap[]) => list.map(readTrustedUser).filter((user) => user !== undefined);
