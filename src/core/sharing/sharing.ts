import { StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { JsonMap } from '../json/json';
import { peoplePaths } from '../model/peoplePaths';
import { isBlock, typeCode } from '../model/typeCode';
import type { AccountFeed } from '../realtime/accountFeed';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';
import type { ObjectUser, PeopleKind } from './people';

/** How much someone may do with an object: nothing, look, use, or change all. */
export type AccessLevel = 0 | 1 | 2 | 3;

export type PeopleAnswer = 'accept' | 'reject' | 'cancel' | 'remove';

/** What of a controller or block goes along with a grant. */
export interface ShareScope {
  /** Whether a controller is among the objects. */
  readonly system: boolean;
  /** Whether a block of devices or circuits is among them. */
  readonly block: boolean;
  parent: boolean;
  /** A block's channels too. */
  devices: boolean;
  /** Of a controller alone. */
  programs: boolean;
}

/** At first the objects alone. */
export function scopeOf(types: readonly number[]): ShareScope {
  return {
    system: types.some((type) => typeCode(type).isSystem),
    block: types.some(isBlock),
    parent: true,
    devices: false,
    programs: false,
  };
}

/** New cabinet: answers to people, invitations, and grants. Whoever asks tells the failures. */
export class Sharing {
  /** Ends with the changes on their way, whatever comes of them: until then lists can't show them. */
  settled: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
    private readonly accountFeed: Pick<AccountFeed, 'access' | 'hasAnswered'>,
  ) {}

  /** Of those who wait one less is counted at once. */
  async answer(kind: PeopleKind, id: number, answer: PeopleAnswer): Promise<void> {
    const isFriend = kind === 'friends';
    if (!isFriend && answer === 'cancel') throw new StateFailure('Technicians have no outgoing requests');
    const before = this.accountFeed.access;
    const params: JsonMap = isFriend ? { action: answer } : { status: answer === 'accept' ? 1 : 2 };
    await this.send(`${peoplePaths[kind]}/${id}/status`, 'PATCH', params);
    if (answer === 'accept' || answer === 'reject') void this.accountFeed.hasAnswered(kind, before);
  }

  /** What the user calls a friend; an empty alias goes. */
  async rename(userId: number, alias: string): Promise<void> {
    await this.send('access/friends/alias', 'PUT', { user_id: userId, alias: alias.trim() || null });
  }

  async invite({ email, alias, message }: { email: string; alias?: string; message?: string }): Promise<void> {
    const texts = Object.entries({ alias, message }).map(([key, text = '']) => [key, text.trim()]);
    const given = Object.fromEntries(texts.filter(([, text]) => text)) as JsonMap;
    await this.send('access/friends/requests', 'POST', { email: email.trim(), ...given });
  }

  /** The first three accepted friends that match. */
  async findFriends(text: string): Promise<ObjectUser[]> {
    const params = { per_page: 3, statuses: '1', text: text.trim() };
    const answer = await this.newCabinet.v3Call('access/friends', 'GET', params);
    const { readFriends } = await import('./people');
    return readFriends(answer);
  }

  /** Level 0 takes the objects back. */
  async share(ids: readonly number[], userId: number, level: AccessLevel, scope: ShareScope): Promise<void> {
    if (!ids.length || ![0, 1, 2, 3].includes(level)) throw new StateFailure('Invalid permission or selection');
    const { system, block, parent, devices, programs } = scope;
    await this.send('sharing', level ? 'POST' : 'DELETE', {
      user_ids: [userId],
      object_ids: [...ids],
      ...(level && { permission: level }),
      ...(system && { system_perm: { parent, devices, programs } }),
      ...(block && { block_perm: { parent, devices } }),
    });
  }

  /** A dialog that asked stays open after a change of account, so it needs more than a silent end. */
  private async send(path: string, method: string, params: JsonMap): Promise<void> {
    const call = this.newCabinet.v3Call(path, method, params);
    this.settled = Promise.allSettled([this.settled, call]);
    try {
      await call;
    } catch (failure) {
      throw failure instanceof StaleAnswer ? new StateFailure(translate('Connection changed')) : failure;
    }
  }
}
