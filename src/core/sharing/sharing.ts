import { rethrowAsDoubt, StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { definedMembers } from '../json/definedMembers';
import type { JsonMap } from '../json/json';
import { peoplePaths, statusCodes } from '../model/peoplePaths';
import { isBlock, typeCode } from '../model/typeCode';
import type { AccountFeed } from '../realtime/accountFeed';
import { Queue } from '../settings/storing';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';
import type { ObjectUser, PeopleKind } from './people';

/** A user's access to an object: none, viewing, using, or changing everything. */
export type AccessLevel = 0 | 1 | 2 | 3;

export type PeopleAnswer = 'accept' | 'reject' | 'cancel' | 'remove';

/** The parts of a controller or block that are shared with it. */
export interface ShareScope {
  /** Whether a controller is among the objects. */
  readonly system: boolean;
  /** Whether a block of devices or circuits is among them. */
  readonly block: boolean;
  parent: boolean;
  /** For a block: its channels. */
  devices: boolean;
  /** Only for controllers. */
  programs: boolean;
}

/** The initial scope, without the objects' parts. */
export function scopeOf(types: readonly number[]): ShareScope {
  return {
    system: types.some((type) => typeCode(type).isSystem),
    block: types.some(isBlock),
    parent: true,
    devices: false,
    programs: false,
  };
}

const { accepted, rejected } = statusCodes;

/** The new cabinet's requests about people and shared objects. The caller shows the failures. */
export class Sharing {
  /** Resolves once no change is in flight any more, failed or not; lists can't show the changes before that. */
  settled: Promise<unknown> = Promise.resolve();
  /** One grant follows another: an earlier one that reaches the cloud after a revocation would undo it. */
  private readonly grants = new Queue();

  constructor(
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call' | 'foreground'>,
    private readonly accountFeed: Pick<AccountFeed, 'access' | 'countAnswer'>,
  ) {}

  /** Also reduces the count of waiting requests at once. */
  async answer(kind: PeopleKind, id: number, answer: PeopleAnswer): Promise<void> {
    const isFriend = kind === 'friends';
    if (!isFriend && answer === 'cancel') throw new StateFailure('Technicians have no outgoing requests');
    const countsBefore = this.accountFeed.access;
    const params: JsonMap = isFriend ? { action: answer } : { status: answer === 'accept' ? accepted : rejected };
    await this.send(`${peoplePaths[kind]}/${id}/status`, 'PATCH', params);
    if (answer === 'accept' || answer === 'reject') void this.accountFeed.countAnswer(kind, countsBefore);
  }

  /** Changes the user's own name for a friend; an empty one removes it. */
  async rename(userId: number, alias: string): Promise<void> {
    await this.send('access/friends/alias', 'PUT', { user_id: userId, alias: alias.trim() || null });
  }

  async invite({ email, alias, message }: { email: string; alias?: string; message?: string }): Promise<void> {
    const params = definedMembers({
      email: email.trim(),
      alias: alias?.trim() || undefined,
      message: message?.trim() || undefined,
    });
    await this.send('access/friends/requests', 'POST', params).catch(rethrowAsDoubt);
  }

  /** The first three accepted friends that match. */
  async findFriends(text: string): Promise<ObjectUser[]> {
    const params = { per_page: 3, statuses: String(accepted), text: text.trim() };
    const answer = await this.newCabinet.v3Call('access/friends', 'GET', params);
    const { readFriends } = await import('./people');
    return readFriends(answer);
  }

  /** Level 0 takes back the access. */
  async share(ids: readonly number[], userId: number, level: AccessLevel, scope: ShareScope): Promise<void> {
    if (!ids.length || ![0, 1, 2, 3].includes(level)) throw new StateFailure('Invalid permission or selection');
    const { system, block, parent, devices, programs } = scope;
    const params = definedMembers({
      user_ids: [userId],
      object_ids: [...ids],
      permission: level || undefined,
      system_perm: system ? { parent, devices, programs } : undefined,
      block_perm: block ? { parent, devices } : undefined,
    });
    // A change that waits for an earlier one is sent even if the app goes to the background.
    const endWork = this.newCabinet.foreground.keepActive();
    await this.send('sharing', level ? 'POST' : 'DELETE', params, this.grants).finally(endWork);
  }

  /** Turns a stale response into an error with a text: the dialog that waits for it outlives a change of account. */
  private async send(path: string, method: string, params: JsonMap, queue?: Queue): Promise<void> {
    const request = () => this.newCabinet.v3Call(path, method, params);
    const call = queue ? queue.run(request) : request();
    this.settled = Promise.allSettled([this.settled, call]);
    try {
      await call;
    } catch (failure) {
      throw failure instanceof StaleAnswer ? new StateFailure(translate('Connection changed')) : failure;
    }
  }
}
