import type { JsonMap } from '../json/json';
import { ObjectRecord } from '../model/records/objectRecord';
import { type AccessTarget, readTrustedUser, type TrustedUser } from '../model/trustedUser';
import type { OldCabinetClient } from './oldCabinet';

const usersAtOnce = 40;
const projectUsersAtOnce = 50;

export interface TrustedUsersPage {
  users: readonly TrustedUser[];
  /** Where the next page begins; undefined after the last one. */
  next: number | undefined;
}

/** Whom an account of the old cabinet trusts, and what they may use. The client tells why something was refused. */
export class OldSharing {
  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest' | 'legacyListItems'>) {}

  trustedUsers(start = 0): Promise<TrustedUsersPage> {
    return this.page('user/get_friendly_users', {}, start, usersAtOnce);
  }

  /** They become trusted once they have agreed. */
  async invite(email: string, message: string): Promise<void> {
    const params = { email: email.trim(), message };
    await this.oldCabinet.legacyRequest('user/set_request_for_add_friendly_user', { params });
  }

  /** Takes back all their rights as well. */
  async remove(userId: number): Promise<void> {
    await this.oldCabinet.legacyRequest('user/delete_friendly_user', { params: { id_user: userId } });
  }

  async rename(userId: number, alias: string): Promise<void> {
    const params = { alias, friend_id: String(userId) };
    await this.oldCabinet.legacyRequest('v1/users/edit_friendly_users_alias', { method: 'PUT', version: 1, params });
  }

  /** Who may use an object, all at once, or a project, page by page. */
  async usersOf(target: AccessTarget, start = 0): Promise<TrustedUsersPage> {
    if (!(target instanceof ObjectRecord))
      return this.page('projects/list_project_users', { id_project: target.projectId }, start, projectUsersAtOnce);
    const list = await this.oldCabinet.legacyListItems('objects/list_object_users', {
      filter: { id_object: target.id },
    });
    return { users: usersIn(list), next: undefined };
  }

  /** To a project all get the same rights. */
  async grant(userIds: readonly number[], target: AccessTarget, level: 'read' | 'full' = 'read'): Promise<void> {
    if (target instanceof ObjectRecord) return this.grantObjects(userIds, [target], level);
    const data = userIds.map((id_user) => ({ id_user, id_project: target.projectId, security: 'rwx' }));
    if (data.length)
      await this.oldCabinet.legacyRequest('projects/set_project_security_for_user', { params: { data } });
  }

  async grantObjects(
    userIds: readonly number[],
    objects: readonly ObjectRecord[],
    level: 'read' | 'full' = 'read',
  ): Promise<void> {
    const security = level === 'full' ? 'x' : 'r';
    const data = userIds.flatMap((id_user) => objects.map(({ id }) => ({ id_user, id_object: id, security })));
    if (data.length)
      await this.oldCabinet.legacyRequest('objects/set_objects_security_for_users', { params: { data } });
  }

  /** Of a project, the rights on its objects go first, so that none is left behind when the cloud refuses. */
  async revoke(userId: number, target: AccessTarget): Promise<void> {
    const isObject = target instanceof ObjectRecord;
    const data = (isObject ? [target] : target.objects).map(({ id }) => ({ id_user: userId, id_object: id }));
    if (data.length) await this.oldCabinet.legacyRequest('objects/remove_objects_from_users', { params: { data } });
    if (isObject) return;
    const params = { id_user: userId, id_project: target.projectId };
    await this.oldCabinet.legacyRequest('projects/remove_project_from_user', { params });
  }

  private async page(path: string, filter: JsonMap, start: number, amount: number): Promise<TrustedUsersPage> {
    const list = await this.oldCabinet.legacyListItems(path, { start, amount, filter });
    return { users: usersIn(list), next: list.length < amount ? undefined : start + list.length };
  }
}

const usersIn = (list: readonly JsonMap[]) => list.map(readTrustedUser).filter((user) => user !== undefined);
