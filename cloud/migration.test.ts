/*
 * Checks three flows that depend on the order of events: moving tiles to the board, taking a photo
 * by command, and opening a camera's picture. The first two run on fake time and compare what a
 * client sees at each stage. The last one talks to the camera server directly, where a login must
 * come before the list of cameras, and the list supplies the passwords.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JsonMap } from '../src/core/json/json';
import { createCloud } from './createCloud';
import { EventReader, makeClient } from './testClient';

// Timers move only when a test advances them, so the steps of five seconds take no real time and
// can't race with the checks.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('tiles are moved system by system: a failure is reported, the others appear on the board', async () => {
  const cloud = createCloud(['migration']);
  const token = cloud.signIn('mila@home.test', 'new');
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' };
  // The name "box" selects the new cabinet's API v3, whose paths the migration uses.
  const fetch = (method: string, path: string, body?: JsonMap) =>
    cloud.fetch(
      new Request(`http://box.home.test/api/v3/${path}`, { method, headers, body: body && JSON.stringify(body) }),
    );
  // The type "never" can be asserted to any other, so each caller names the shape that it expects.
  const request = async (...sent: Parameters<typeof fetch>) => (await (await fetch(...sent)).json()) as never;
  const statuses = async () =>
    ((await request('GET', 'widgets/ze2_migration/tasks?offset=0&limit=100')) as JsonMap[]).map(({ status }) => status);

  // The stream is opened before the migration starts, and its two opening events are read off.
  // What next() returns later is therefore caused by the migration.
  const board = new EventReader(await fetch('GET', 'sse/widgets'));
  await board.next();
  await board.next();
  const { systems, widgets } = (await request('GET', 'widgets/ze2_migration/systems')) as JsonMap;
  const ids = (systems as JsonMap[]).map(({ id }) => id!);
  expect([ids.length, widgets]).toEqual([2, false]);
  await request('POST', 'widgets/ze2_migration', { system_ids: ids });
  expect(await statuses()).toEqual(['pending', 'pending']);
  // Both tasks move in step: pending at 0 s, processing at 5 s and finished at 10 s. Only the
  // outcome differs, with the second system failing.
  await vi.advanceTimersByTimeAsync(5000);
  expect(await statuses()).toEqual(['processing', 'processing']);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await statuses()).toEqual(['completed', 'failed']);
  // The elements are awaited one after the other, so this also checks the order: the workspace is
  // announced before the widgets.
  const added = [await board.next(), await board.next()].map((event) => Object.keys(event!.body)[0]);
  expect(added).toEqual(['workspaces', 'widgets']);
  const alerts = (await request('GET', 'widgets/ze2_migration/alerts?offset=0&limit=100')) as JsonMap[];
  // The alert must belong to the second system, the one whose task has failed.
  expect(alerts.map(({ system_id: id }) => id)).toEqual([ids[1]]);

  const reports = async () =>
    ((await request('GET', 'users/ze2_migration/cloud')) as JsonMap[])[0]!.report as JsonMap[];
  const [first, ...others] = await reports();
  await request('POST', 'users/ze2_migration/cloud/hide', { ids: [first!.id!] });
  // Hiding one report must leave the others unchanged and in their order.
  expect(await reports()).toEqual(others);
});

test('a photo exists before the camera’s command ends', async () => {
  const { home, request } = makeClient('my', ['cameras']);
  const photos = async () =>
    ((await (await request('GET', 'devices/29001/photos')).json()) as { photos: JsonMap[] }).photos;
  const counts: number[] = [];
  // Asks for the photos at the moment when the command is reported as finished. A photo that was
  // added too late would leave the old count here.
  home.watch((event) => void (event.type === 'commandFinished' && photos().then(({ length }) => counts.push(length))));
  // Taken before the command, as the baseline for the count and for the new photo's number.
  const { length } = await photos();
  await request('POST', 'devices/29001/command', { command: 48, timeout: 60 });
  await vi.advanceTimersByTimeAsync(5000);
  // One entry also proves that the command was reported as finished just once.
  expect(counts).toEqual([length + 1]);
  const photo = await request('GET', `devices/29001/photos/${length + 1}`);
  // JPEG data starts with these two bytes, so the answer is a picture and not an error in JSON.
  expect([...new Uint8Array(await photo.arrayBuffer())].slice(0, 2)).toEqual([0xff, 0xd8]);
});

test('a camera shows its picture only with its password', async () => {
  const cloud = createCloud([]);
  const call = async (method: string, body: JsonMap) => {
    const sent = new Request(`http://cameras.home.test/${method}`, { method: 'POST', body: JSON.stringify(body) });
    const answer = await cloud.fetch(sent);
    return { status: answer.status, body: (await answer.json()) as JsonMap };
  };
  // The same call succeeds below, after the login, so the refusal here is due to the missing
  // login.
  expect((await call('zaridiRefreshNew', { login: 'a' })).status).toBe(403);
  await call('zaridiLogin', { login: 'a', tocken: 't', topic: '', selflogin: true });
  const [gate, yard] = (await call('zaridiRefreshNew', { login: 'a' })).body as unknown as JsonMap[];
  const show = ({ uid, camera_pass: pass }: JsonMap) => call('vovidud', { uid: uid!, pass: pass! });
  // The yard camera is refused even with the password from its own list entry, the gate camera
  // only with a wrong one.
  expect([(await show(yard!)).status, (await show({ ...gate!, camera_pass: '0' })).status]).toEqual([403, 403]);
  const { window } = (await show(gate!)).body;
  // The answer holds the address of a page, not the picture, so the page is fetched and searched
  // for the picture's path.
  expect(await (await cloud.fetch(new Request(String(window)))).text()).toContain('/picture.jpg');
});
