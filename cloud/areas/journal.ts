import { pageOf, refuse } from '../answers';
import type { Cloud } from '../cloud';
import { isBy, type JournalEvent, journalOf } from '../journal';

const day = 24 * 3600;
const now = () => Math.floor(Date.now() / 1000);
const firstPush = 10_000;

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
    if (Object.keys(params).some((name) => !journalParams.includes(name))) return refuse(1001);
    if (params.sort !== undefined && params.sort !== 'asc') return refuse(1001);
    const end = Math.min(Number(params.time_range_end ?? now()), now());
    const begin = Number(params.time_range_begin ?? end - 7 * day);
    const wanted = params.object_ids === undefined ? undefined : String(params.object_ids).split(',').map(Number);
    const objects = [...user.home.objects.values()].filter(({ id }) => !wanted || wanted.includes(Number(id)));
    const text = String(params.text ?? '').toLowerCase();
    const { friend_id: friend, technician_id: technician } = params;
    const events = journalOf(user, objects, begin, end).filter(
      (event) =>
        (friend === undefined || isBy(event, 'user', Number(friend))) &&
        (technician === undefined || isBy(event, 'technician', Number(technician))) &&
        `${event.text} ${event.object.name}`.toLowerCase().includes(text),
    );
    if (params.sort === 'asc') events.reverse();
    const { shown, pagination } = pageOf(events, params);
    return { content: { journal: shown, time_range: { begin, end }, pagination } };
  });

  // A newly registered phone soon gets its first push
  cloud.newCabinet('POST', 'mobile/token', ({ user, params: { platform, token, ...others } }) => {
    const isGood = ['android', 'ios'].includes(String(platform)) && typeof token === 'string' && token !== '';
    if (!isGood || Object.keys(others).length) return refuse(1001);
    if (!cloud.pushes.isRegistered(token, user))
      setTimeout(() => {
        const [latest] = journalOf(user, [...user.home.objects.values()], now() - day, now());
        if (latest) cloud.pushes.send(user, pushOf(latest));
      }, firstPush);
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
const pushedCodes = [11, 12, 31, 52];

/** The push for an event. Its data contain the whole event, with the time in milliseconds. */
const pushOf = (event: JournalEvent) => ({
  title: String(event.object.name),
  body: textOf(event),
  data: { event: JSON.stringify({ ...event, created_at: 1000 * event.created_at }) },
});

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
