import { FormatFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json } from '../json/json';

/** A notification sent to the user's phones. */
export interface SentNotification {
  time?: Date;
  text: string;
}

export async function fetchSentNotifications(
  newCabinet: Pick<NewCabinetClient, 'accountRequest'>,
): Promise<SentNotification[]> {
  const answer = await newCabinet.accountRequest('push', { method: 'GET', quiet: true, anyContent: true });
  const content = Object.hasOwn(answer, 'content') ? answer.content : answer;
  // The list can be the only member of a map. An empty one can be an empty map or text.
  const list = isJsonMap(content) ? (Object.values(content)[0] ?? []) : content === '' ? [] : content;
  if (!Array.isArray(list) || !list.every(isJsonMap)) throw new FormatFailure('Expected a list of notifications');
  return list.map(({ created_at: time, text }) => ({
    time: typeof time === 'number' ? new Date(Math.trunc(time)) : undefined,
    text: textOf(text),
  }));
}

const textOf = (value: Json | undefined) =>
  value == null ? '' : typeof value === 'string' ? value : JSON.stringify(value);
