import { makeObservable, observable, runInAction } from 'mobx';
import { FormatFailure } from '../../api/errors';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { reloadAndRethrow } from '../../loading';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { parseObjectRecord } from '../../model/old/records/parse';
import { type Page, PagedList, type PageStart } from '../pagedList';
import { QueriedList } from '../queriedList';

const itemsPerPage = 40;

type Client = Pick<OldCabinetClient, 'legacyRequest'>;

/** The notifications sent to the account's phones and addresses in a period, newest first. */
export class SentHistory extends QueriedList<{ from: Date; to: Date }, JsonMap> {
  constructor(
    private readonly oldCabinet: Client,
    period: { from: Date; to: Date },
  ) {
    super(period);
  }

  protected async fetch({ count }: PageStart): Promise<Page<JsonMap>> {
    const { from, to } = this.query;
    const params = {
      list_amount: itemsPerPage,
      list_raraz: count,
      timestamp_raraz: Math.floor(from.getTime() / 1000),
      timestamp_end: Math.floor(to.getTime() / 1000),
    };
    const options = { version: 1, method: 'GET', params, quiet: true } as const;
    const { notifications } = await this.oldCabinet.legacyRequest('v1/notifications/history', options);
    const items = itemsOf(notifications);
    return { items, hasMore: items.length > 0 };
  }
}

/** The latest news of the service; older ones can't be loaded. */
export class NewsList extends PagedList<JsonMap> {
  constructor(private readonly oldCabinet: Client) {
    super();
  }

  protected async fetch(): Promise<Page<JsonMap>> {
    const params = { list_raraz: 0, list_amount: itemsPerPage, news_for_all: 1 };
    const { list } = await this.oldCabinet.legacyRequest('news/list_news', { params, quiet: true });
    return { items: itemsOf(list), hasMore: false };
  }
}

/** People who have asked the user for access. */
export class InvitationList extends PagedList<JsonMap> {
  /** The id of the person being answered; one at a time. */
  answering: number | undefined = undefined;

  constructor(private readonly oldCabinet: Client) {
    super();
    makeObservable(this, { answering: observable });
  }

  /** Undefined if this person hasn't invited the user, or has been answered. */
  inviterBy(email: string): number | undefined {
    return this.items.map(inviterOf).find((inviter) => inviter.email === email)?.id;
  }

  /** Answers an invitation and removes it. Resolves to false while another answer is in flight. */
  async answer(inviter: number, isAccepted: boolean): Promise<boolean> {
    if (this.answering !== undefined) return false;
    runInAction(() => (this.answering = inviter));
    const path = isAccepted ? 'user/confirm_add_friendly_user' : 'user/avoidance_from_add_friendly_user';
    try {
      await this.oldCabinet
        .legacyRequest(path, { params: { id_user: inviter }, quiet: true })
        .catch(reloadAndRethrow(() => this.refresh()));
      runInAction(() => (this.items = this.items.filter((invitation) => inviterOf(invitation).id !== inviter)));
      // A list that was requested before may still contain the invitation.
      if (this.isLoading) void this.refresh();
      return true;
    } finally {
      runInAction(() => (this.answering = undefined));
    }
  }

  protected async fetch(): Promise<Page<JsonMap>> {
    const options = { version: 1, method: 'GET', quiet: true } as const;
    const { invites } = await this.oldCabinet.legacyRequest('v1/notifications/friend_invites', options);
    return { items: itemsOf(invites), hasMore: false };
  }
}

export function inviterOf(invitation: JsonMap): { id?: number; email: string } {
  return {
    id: readJsonPath(['data', 'id_user'], invitation, 'integer'),
    email: readJsonPath(['data', 'email'], invitation, 'text') ?? '',
  };
}

/** The object that a notification concerns. If the controller's id is missing, its name is used instead. */
export function notifiedObject({ data }: JsonMap, systems: readonly ObjectRecord[]): ObjectRecord {
  const object = parseObjectRecord(isJsonMap(data) ? data : {});
  if (object.systemId !== undefined) return object;
  const system = systems.find(({ name }) => name === object.systemName);
  return system ? parseObjectRecord({ ...object.json, id_system: system.systemId ?? system.id }) : object;
}

/** The maps of a list. Throws if there is no list. */
function itemsOf(list: Json | undefined): JsonMap[] {
  if (!Array.isArray(list)) throw new FormatFailure('Expected a list in response');
  return list.filter(isJsonMap);
}
