/*
 * Serves the journal of an account, registers phones for pushes and lists recent pushes. All three
 * draw on journalOf, which gets a range in seconds and is relied on to put the newest event first.
 * Times in the journal's answer stay in seconds, while pushes carry milliseconds. textOf fills the
 * placeholders of an event's text for pushes; the journal sends its events with the text unfilled.
 */
import { pageOf, refuse } from '../answers';
import type { Cloud } from '../cloud';
import { eventCodes, isCausedBy, type JournalEvent, journalOf } from '../journal';

const day = 24 * 3600;
const now = () => Math.floor(Date.now() / 1000);
const firstPushDelay = 10_000;

const journalParams = [
  'page',
  'per_page',
  'text',
  'sort',
  'time_range_begin',
  'time_range_end',
  'object_ids',
  'friend_id',
  'technician_id',
];

/** The journal and pushes. */
export function journal(cloud: Cloud) {
  cloud.newCabinet('GET', 'journal', ({ user, params }) => {
    if (Object.keys(params).some((name) => !journalParams.includes(name))) return refuse('invalidParameters');
    if (params.sort !== undefined && params.sort !== 'asc') return refuse('invalidParameters');
    // The end is capped at the present, and the default beginning is seven days before that end,
    // not before now.
    const end = Math.min(Number(params.time_range_end ?? now()), now());
    const begin = Number(params.time_range_begin ?? end - 7 * day);
    const objectIds = params.object_ids === undefined ? undefined : String(params.object_ids).split(',').map(Number);
    const objects = [...user.home.objects.values()].filter(({ id }) => !objectIds || objectIds.includes(Number(id)));
    const text = String(params.text ?? '').toLowerCase();
    const { friend_id: friend, technician_id: technician } = params;
    const events = journalOf(user, objects, begin, end).filter(
      (event) =>
        (friend === undefined || isCausedBy(event, 'user', Number(friend))) &&
        (technician === undefined || isCausedBy(event, 'technician', Number(technician))) &&
        `${event.text} ${event.object.name}`.toLowerCase().includes(text),
    );
    // Has to come before paging, so that page one holds the oldest events and not the newest page
    // turned round.
    if (params.sort === 'asc') events.reverse();
    const { pageItems, pagination } = pageOf(events, params);
    return { content: { journal: pageItems, time_range: { begin, end }, pagination } };
  });

  // A newly registered phone soon gets its first push
  cloud.newCabinet('POST', 'mobile/token', ({ user, params: { platform, token, ...unknownParams } }) => {
    const isValid = ['android', 'ios'].includes(String(platform)) && typeof token === 'string' && token !== '';
    if (!isValid || Object.keys(unknownParams).length) return refuse('invalidParameters');
    // Asked before the token is registered below; afterwards the answer would no longer tell a new
    // phone from a known one.
    if (!cloud.pushes.isRegistered(token, user))
      setTimeout(() => {
        // The journal is read when the delay is over, so an event from those ten seconds can be
        // the one sent. Any kind of event qualifies, not just those in pushedCodes.
        const [latestEvent] = journalOf(user, [...user.home.objects.values()], now() - day, now());
        if (latestEvent) cloud.pushes.send(user, pushOf(latestEvent));
      }, firstPushDelay);
    cloud.pushes.register(token, user);
    return {};
  });
  cloud.newCabinet('GET', 'push', ({ user }) => ({
    content: journalOf(user, [...user.home.objects.values()], now() - 2 * day, now())
      .filter(({ event_code: code }) => pushedCodes.includes(code))
      .map((event) => ({ created_at: 1000 * event.created_at, text: textOf(event) })),
  }));
}

/** The events that the list of pushes contains. */
const pushedCodes: readonly number[] = [
  eventCodes.connectionLost,
  eventCodes.connectionRestored,
  eventCodes.firmwareUpdated,
  eventCodes.stateReported,
];

/** The push for an event. Its data contain the whole event, with the time in milliseconds. */
const pushOf = (event: JournalEvent) => ({
  title: String(event.object.name),
  body: textOf(event),
  data: { event: JSON.stringify({ ...event, created_at: 1000 * event.created_at }) },
});

/**
 * Placeholders are matched in lower case, so the payload's keys must be lower case too. "Mode
 * {MODE} by {User} {params}" with the mode "eco" and a user named "Guest" becomes "Mode eco by
 * Guest": object and user give their names, other keys their values, and unknown keys nothing.
 * Trimming removes the space that the dropped params leave at the end.
 */
function textOf({ text, payload }: JournalEvent): string {
  const { object, user, ...values } = payload as Record<string, { name?: string } | string>;
  const names = { object, user } as Record<string, { name?: string } | undefined>;
  return text
    .replaceAll(/\{(\w+)\}/g, (_, key: string) => {
      const name = key.toLowerCase();
      return name === 'params' ? '' : (names[name]?.name ?? String(values[name] ?? ''));
    })
    .trim();
}
