/*
 * Checks the journal and the push stream through requests to a cloud that runs inside the test,
 * under fake time. Switching a lamp and sending pushes are done directly on the home and the
 * cloud, and their effects are then read back as a client would see them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { EventReader, makeClient } from './testClient';

/**
 * A whole number of seconds, so that noon / 1000 + 60 equals a created_at exactly.
 */
const noon = Date.UTC(2026, 0, 14, 9);
const lamp = 602;

afterEach(() => vi.useRealTimers());

function start() {
  vi.useFakeTimers({ now: noon });
  const client = makeClient('my');
  const events = async (query: string) => {
    const answer = (await (await client.request('GET', `journal?${query}`)).json()) as {
      content: { journal: JsonMap[] };
    };
    return answer.content.journal;
  };
  return { ...client, events };
}

test('the journal has the switch that the user has just used, and who caused each event', async () => {
  const { home, events } = start();
  vi.setSystemTime(noon + 60_000);
  home.set(lamp, 'state.status', 5);
  vi.setSystemTime(noon + 120_000);
  // The lamp is switched at noon + 60 s and the journal is read a minute later, so this time can
  // only be that of the change. Index 0 is the newest event.
  expect((await events(`object_ids=${lamp}`))[0]).toMatchObject({
    created_at: noon / 1000 + 60,
    payload: { state: 'on' },
    initiator: { user: { email: 'ann@home.test' } },
  });
  const byTechnician = await events('technician_id=7');
  // every() is true for an empty list, so the length has to be checked too.
  expect(byTechnician.length).toBeGreaterThan(0);
  expect(byTechnician.every(({ initiator }) => 'technician' in (initiator as JsonMap))).toBe(true);
});

test('a registered phone gets pushes, but none of an account that it has left', async () => {
  const { cloud, request } = start();
  const connect = async (query = '') =>
    new EventReader(await cloud.fetch(new Request(`http://push.home.test/firebase${query}`)));
  const first = await connect();
  const id = String((await first.next())!.body.id);
  const register = async (platform: string) => (await request('POST', 'mobile/token', { platform, token: id })).status;
  expect([await register('web'), await register('android')]).toEqual([400, 200]);
  await first.close();
  // No stream is open during these ten seconds, so a push sent in them must be kept until the
  // phone connects with its id.
  await vi.advanceTimersByTimeAsync(10_000);

  // The push has waited for the phone
  const second = await connect(`?id=${id}`);
  expect((await second.next())?.body).toEqual({ id });
  const { data } = (await second.next())!.body as { data: { event: string } };
  expect(JSON.parse(data.event)).toMatchObject({ created_at: expect.any(Number), text: expect.any(String) });

  const [ann, otto] = cloud.accounts;
  // Registering the same id for Otto takes it from Ann. Her push is sent first, so it would also
  // be read first if it still arrived.
  cloud.pushes.register(id, otto!);
  cloud.pushes.send(ann!, { title: 'For Ann' });
  cloud.pushes.send(otto!, { title: 'For Otto' });
  expect((await second.next())?.body).toEqual({ title: 'For Otto' });
  await second.close();
});
