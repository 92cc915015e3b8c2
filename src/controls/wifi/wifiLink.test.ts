import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { Access } from '../../core/api/access';
import { Foreground } from '../../core/api/foreground';
import type { JsonMap } from '../../core/json/json';
import { SystemCommands, type SystemCommandServices } from '../../core/objects/systemCommand';
import type { ChannelEvent } from '../../core/realtime/channel';
import type { StreamListener } from '../../core/realtime/eventStream';
import { StaleAnswer } from '../../core/turns';
import { WifiLink, type WifiServices } from './wifiLink';

const settled = () => new Promise((resolve) => setTimeout(resolve));

/** Starts a link with a cloud that accepts every command; the test sends the results. */
function start(version: 'v3' | 'v4', isSyncing = false) {
  const sent: JsonMap[] = [];
  const listeners = new Set<(event: ChannelEvent) => void>();
  let listener: StreamListener | undefined;
  const stream = {
    hash: undefined as string | undefined,
    follow: (one: StreamListener) => (listener = one),
    stop() {},
  };
  const lifecycle = observable({ isActive: true });
  const services = {
    newCabinet: {
      version,
      foreground: new Foreground(lifecycle),
      accountRequest: async (path: string, { params }: { params: JsonMap }) => {
        sent.push({ path, ...params });
        return { command_id: `c${sent.length}` };
      },
    },
    streams: { open: () => stream },
    access: new Access(),
    live: {
      session: () => ({
        documents: new Map([[412, { state: { status: isSyncing ? 19 : 1 } }]]),
        onEvent: (listener: (event: ChannelEvent) => void) => {
          listeners.add(listener);
          return () => listeners.delete(listener);
        },
      }),
    },
  };
  const systemCommands = new SystemCommands(services as unknown as SystemCommandServices);
  const link = new WifiLink(412, { ...services, systemCommands } as unknown as WifiServices);
  link.open();
  const sendStreamEvent = (type: string, body: JsonMap | string) =>
    listener!.event({ id: '', type, data: typeof body === 'string' ? body : JSON.stringify(body) });
  const sendSessionEvent = (type: string, commands: JsonMap) =>
    listeners.forEach((listen) => listen({ id: '', type, data: '', body: { commands } }));
  const finish = (id: string, result: JsonMap) => sendSessionEvent('delete', { [id]: result });
  const setActive = (isActive: boolean) => runInAction(() => (lifecycle.isActive = isActive));
  return {
    link,
    sent,
    sendStreamEvent,
    sendSessionEvent,
    finish,
    setActive,
    listeners,
    stream,
    access: services.access,
  };
}

const list: JsonMap[] = [{ ssid: 'A', bars: 9.7 }, { ssid: '' }, { ssid: 7 }, { ssid: 'B', bars: -2 }];
const foundNetworks = [
  { ssid: 'A', bars: 4 },
  { ssid: 'B', bars: 0 },
];

test('on a v3 server, networks and results arrive on the stream of the search', async () => {
  const { link, sent, sendStreamEvent, stream } = start('v3');
  expect(link.canJoin).toBe(false);
  stream.hash = 'h1';
  expect(link.canJoin).toBe(true);
  sendStreamEvent('create', { list });
  expect([link.networks, link.isScanning]).toEqual([foundNetworks, false]);
  const joining = link.join('A', 'password');
  sendStreamEvent('state', { code: 2 });
  await joining;
  expect(sent).toEqual([
    {
      path: 'commands/412/',
      command: 31,
      payload: { ssid: 'A', password: 'password' },
      ctx: { channel_name: 'h1' },
    },
  ]);
  expect([link.result, link.isJoining]).toEqual(['wrongPassword', false]);
  const joiningAgain = link.join('A', 'password');
  sendStreamEvent('state', 'not JSON');
  await joiningAgain;
  expect(link.result).toBe('noResult');
  sendStreamEvent('subscription-hash', '');
  expect(link.canJoin).toBe(false);
});

test('on a v4 server, both are results of commands, which can arrive before the response to the request', async () => {
  const { link, finish, listeners } = start('v4');
  finish('c1', { code: 0, payload: { list } });
  await settled();
  expect(link.networks).toEqual(foundNetworks);
  const joining = link.join('A', '');
  await settled();
  finish('other', { code: 1 });
  finish('c2', { code: 0 });
  await joining;
  expect([link.result, listeners.size]).toEqual(['connected', 0]);
});

test('a search that the controller refuses ends with a reason', async () => {
  const { link, finish } = start('v4');
  await settled();
  finish('c1', { code: 0x30001 });
  await settled();
  expect([link.isScanning, String(link.scanFailure)]).toEqual([
    false,
    'Error: Система занята, повторите команду позже',
  ]);
});

test('a controller that is synchronising gets no commands', async () => {
  const { link, sent } = start('v4', true);
  await settled();
  expect([link.isScanning, sent.length]).toEqual([false, 0]);
});

test.each(['v3', 'v4'] as const)(
  'a result that arrived while the app was in the background is not reported as missing (%s)',
  async (version) => {
    const { link, sendStreamEvent, sendSessionEvent, setActive } = start(version);
    const joining = link.join('A', 'password');
    await settled();
    setActive(false);
    setActive(true);
    if (version === 'v4') sendSessionEvent('add', { c2: {} });
    await settled();
    expect(link.isJoining).toBe(true);
    if (version === 'v4') sendSessionEvent('add', {});
    else sendStreamEvent('subscription-hash', {});
    await joining;
    expect([link.isJoining, link.result, link.joinFailure]).toEqual([false, undefined, undefined]);
  },
);

test('a search whose result arrived while the app was in the background starts again', async () => {
  const { link, sent, sendSessionEvent, finish, setActive } = start('v4');
  await settled();
  setActive(false);
  setActive(true);
  sendSessionEvent('add', {});
  await settled();
  finish('c2', { code: 0, payload: { list } });
  await settled();
  expect([sent.map(({ command }) => command), link.networks]).toEqual([[12, 12], foundNetworks]);
});

test('on a v4 server, the wait for a result ends when the account changes', async () => {
  const { link, access, listeners } = start('v4');
  const joining = link.join('A', 'password');
  await settled();
  access.switchTo({ token: 'of somebody else' });
  await joining;
  expect([link.isJoining, link.joinFailure, listeners.size]).toEqual([false, new StaleAnswer(), 0]);
});
