import { autorun } from 'mobx';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type Refusal, refuse } from '../../cloud/answers';
import { makeDevice } from '../../tests/device';
import { App } from '../core/app';
import { pointerOf } from '../core/catalog/pointer';
import type { JsonMap } from '../core/json/json';
import { translate } from '../core/texts/translate';
import { buildSettings } from '../platform/buildSettings';
import type { Theme } from '../ui/theme/theme';
import { readAnnouncement } from './maintenance';
import { Opening } from './opening';
import { start } from './start';

vi.stubGlobal('document', { documentElement: {} });

const resetLink = 'https://my.home.localhost/reset-password?reset_password=T-100';

/** A phone on which Ann is signed in. `begin` starts the app again. */
async function usedPhone(code?: string) {
  let hear = (_link: string) => {};
  const links = {
    listen(onLink: (link: string) => void) {
      hear = onLink;
      return () => {};
    },
  };
  const device = makeDevice({ links });
  const before = await device.start();
  await device.signIn(before);
  if (code) await before.lock.setCode(code);
  before.login.openHome();
  device.sent();

  function begin(
    showAnnouncement = vi.fn<(notice: JsonMap) => Promise<void>>(async () => {}),
    rendered?: Promise<unknown>,
  ) {
    const app = new App(device.platform, { apply() {} } as unknown as Theme);
    const navigator = {
      address: '/main',
      entries: [],
      top: undefined,
      leaveFor: vi.fn<(address: string) => Promise<void>>(async () => {}),
      push: vi.fn<(Page: unknown, props: object) => Promise<undefined>>(async () => undefined),
    };
    const opening = new Opening(app, navigator);
    return { ...app, navigator, opening, started: start(app, opening, showAnnouncement, rendered) };
  }
  return { ...device, begin, hear: (link: string) => hear(link) };
}

test.each([
  { when: 'at once', asked: '', unasked: ['users/settings'] },
  { when: 'while the session is checked', asked: 'users/settings', unasked: [] },
])('a link to a new password that comes $when ends the session', async ({ asked, unasked }) => {
  const { cloud, begin, hear, sent } = await usedPhone();
  cloud.mails.push({ to: 'ann@home.test', about: 'password', code: 'T-100' });
  cloud.delay = 20;
  const { session, login, started } = begin();
  await expect.poll(() => sent().join()).toContain(asked);
  hear(resetLink);
  await started;
  await expect.poll(() => [session.state, login.form]).toEqual(['signedOut', 'newPassword']);
  const later = sent().join();
  for (const path of unasked) expect(later).not.toContain(path);
});

test('a link that the cloud refuses neither ends the session nor opens the lock, and the user is told', async () => {
  const { begin, hear, stored } = await usedPhone('1234');
  const { session, login, notices, started } = begin();
  hear('https://my.home.localhost/?account_activation=wrong');
  await started;
  await expect.poll(() => notices.current?.title).toBe(translate('link.isOver'));
  expect([session.state, login.phase, login.message]).toEqual(['locked', 'idle', undefined]);
  expect(await stored()).toMatchObject({ account: { email: 'ann@home.test' }, code: '1234' });
});

test.each([
  { session: 'that goes on', states: ['signedIn'] },
  { session: 'that has ended', refusal: { error: 3009 }, states: ['signedOut'] },
  { session: 'that a link to the account ends', link: resetLink, states: ['signedIn', 'signedOut'] },
])(
  'a session $session is checked while texts and catalog load, and changes state once they have loaded',
  async (given) => {
    const { cloud, platform, begin, hear, sent } = await usedPhone();
    const { readAsset } = platform;
    let open = () => {};
    const gate = new Promise<void>((resolve) => (open = resolve));
    platform.readAsset = (url) => gate.then(() => readAsset(url));
    cloud.mails.push({ to: 'ann@home.test', about: 'password', code: 'T-100' });
    if (given.refusal) cloud.fail('users/settings', given.refusal);

    const { session, started } = begin();
    const states: string[] = [];
    onTestFinished(autorun(() => states.push(session.state)));
    await expect.poll(() => sent().join()).toContain('users/settings');
    if (given.link) hear(given.link);
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(states).toEqual(['starting']);
    open();
    await started;
    await expect.poll(() => states).toEqual(['starting', ...given.states]);
  },
);

test.each([
  { session: 'goes on', end: 'signedIn', counter: 0, isKept: true },
  { session: 'has ended', refusal: refuse(3009), end: 'signedOut', counter: 1, isKept: false },
  { session: 'ends by a link to the account', link: resetLink, end: 'signedOut', counter: 1, isKept: false },
])('the home of the last run opens before the cloud reports that the session $session', async (given) => {
  const { cloud, platform, begin, hear, sent } = await usedPhone();
  cloud.mails.push({ to: 'ann@home.test', about: 'password', code: 'T-100' });
  await platform.preferences.write('last_board', '{"workspaces":{}}');
  let answer = (_refusal?: Refusal) => {};
  const answered = new Promise<Refusal | undefined>((resolve) => (answer = resolve));
  cloud.newCabinet('GET', 'users/settings', () => answered.then((refusal) => refusal ?? {}));
  let stand = () => {};
  const { session, lastBoard, started } = begin(undefined, new Promise<void>((resolve) => (stand = resolve)));
  await started;
  expect([session.state, sent().join()]).toEqual(['signedIn', expect.stringContaining('users/settings')]);
  const heard = vi.fn<() => void>();
  void session.accountChecked!.then(heard);
  if (given.link) hear(given.link);
  else answer(given.refusal);
  await expect
    .poll(() => [session.state, session.counter, session.needsSignIn])
    .toEqual([given.end, given.counter, false]);
  await new Promise((resolve) => setTimeout(resolve, 50));
  // Further requests wait until the home is drawn.
  expect(heard).not.toHaveBeenCalled();
  stand();
  await expect.poll(() => heard.mock.calls.length).toBe(1);
  expect([session.state, lastBoard.outline !== undefined]).toEqual([given.end, given.isKept]);
  expect((await platform.preferences.readText('last_board')) !== undefined).toBe(given.isKept);
});

test('the right access code opens the home of the last run before the cloud has answered', async () => {
  const { cloud, platform, begin } = await usedPhone('1234');
  await platform.preferences.write('last_board', '{"workspaces":{}}');
  const { session, started } = begin();
  await started;
  cloud.fail('users/settings', 'hang');
  void session.unlock();
  await expect.poll(() => session.state, { timeout: 2_000 }).toBe('signedIn');
});

test('an announcement comes first; then the session is checked again while the home opens', async () => {
  const { cloud, begin, sent } = await usedPhone();
  let announce = (_answer: Response) => {};
  cloud.announcement = () => new Promise((resolve) => (announce = resolve));
  cloud.fail('users/settings', 'drop');
  let close = () => {};
  const show = vi.fn<(notice: JsonMap) => Promise<void>>(() => new Promise((resolve) => (close = resolve)));
  const { session, notices, started } = begin(show);
  // The two requests don't wait for each other.
  const asked: string[] = [];
  await expect.poll(() => asked.push(...sent()) && asked.join()).toMatch(/maintenance.*users\/settings/);
  announce(Response.json({ header: 'Works' }));
  await expect.poll(() => show.mock.calls).toEqual([[{ header: 'Works' }]]);
  cloud.fail('users/settings', 'hang');
  close();
  await started;
  // The first check failed and the second one hangs, but the home is open.
  expect([session.state, notices.current]).toEqual(['signedIn', undefined]);
  await expect.poll(() => sent().join()).toContain('users/settings');
});

test('the new cabinet’s server determines the catalog, even for users of the old cabinet', async () => {
  const phone = await usedPhone();
  const { settings } = await phone.start();
  const { oldCabinet, newCabinet } = buildSettings;
  await settings.change({ cabinet: 'old', serverUrl: oldCabinet.production, cloudServerUrl: newCabinet.develop });
  const { catalogs, started } = phone.begin();
  await started;
  expect(catalogs.pointerAddress).toBe(pointerOf('dev'));
});

test('choosing a language changes the texts at once', async () => {
  const { platform, begin } = await usedPhone();
  const { settings, started } = begin();
  await started;
  expect(translate('Error')).toBe('Error');
  await settings.change({ language: 'ru' });
  await expect.poll(() => translate('Error')).toBe('Ошибка');
  await expect.poll(() => platform.preferences.readText('locale')).toBe('ru_RU');
});

test.each<[string, (() => Response | Promise<Response>) | undefined]>([
  ['no file', undefined],
  ['a list', () => Response.json([1])],
  ['an empty map', () => Response.json({})],
  ['a broken file', () => new Response('{"header"')],
  ['a file that is not UTF-8', () => new Response(Uint8Array.from('{"header":"Ï"}', (sign) => sign.charCodeAt(0)))],
  ['an answer that comes too late', () => new Promise(() => {})],
])('%s announces nothing', async (_, answer) => {
  const { cloud, platform } = makeDevice();
  cloud.announcement = answer;
  expect(await readAnnouncement(platform.http)).toBeUndefined();
});

test('the latest of several pushes and links opens after unlocking', async () => {
  const { begin, hear } = await usedPhone('1234');
  const { session, access, opening, navigator, started } = begin();
  hear('qelvo:nothing');
  await started;
  expect(session.state).toBe('locked');
  hear('https://my.home.localhost/#/devices?sort=name');
  opening.openPush({ route: ' ', object_id: 57, section: 'ports' }, 'opened');
  opening.openPush({ route: '/mainpage' }, 'opened');
  opening.openPush({ object_id: '57a' }, 'opened');
  hear('no link at all');
  await session.unlock();
  await expect.poll(() => navigator.leaveFor.mock.calls).toEqual([['/object/57/section/ports']]);
  hear('https://my.home.localhost/device/12?tab=info');
  await expect.poll(() => navigator.leaveFor.mock.calls.at(-1)).toEqual(['/device/12?tab=info']);

  const event = { created_at: 5, event_code: 52, text: '{OBJECT}: leak', payload: { object: { name: 'Hall' } } };
  opening.openPush({ event: '{"text"' }, 'opened');
  opening.openPush({ event: JSON.stringify(event) }, 'opened');
  await expect
    .poll(() => navigator.push.mock.calls.map(([, props]) => props))
    .toEqual([{ event: expect.objectContaining({ text: 'Hall: leak' }), showsObject: true }]);

  access.switchTo({ cabinet: 'old' });
  const log = vi.spyOn(console, 'debug').mockReturnValue();
  hear('https://my.home.localhost/cameras');
  await expect.poll(() => log.mock.calls.join()).toContain('внешний переход пропущен: /cameras');
  expect(navigator.leaveFor).toHaveBeenCalledTimes(2);
});

test('a push that was tapped under one account does not open for the next one; a link does', async () => {
  const { begin, hear, cloud, signIn } = await usedPhone();
  cloud.addAccount('bea@home.test', 'warm-house-9', ['new'], []);
  const { session, login, opening, navigator, started } = begin();
  await started;
  const signInAs = async (email: string, password: string) => {
    await signIn({ login } as App, { email, password });
    login.openHome();
  };
  const settled = () => new Promise((resolve) => setTimeout(resolve, 20));
  session.tokenRefused();
  await opening.openPush({ object_id: 57 }, 'opened');
  await settled();
  expect(navigator.leaveFor).not.toHaveBeenCalled();
  session.signInAgain();
  await signInAs('ann@home.test', 'warm-house-1');
  await expect.poll(() => navigator.leaveFor.mock.calls).toEqual([['/object/57']]);
  session.signInAgain();
  await opening.openPush({ object_id: 58 }, 'opened');
  await signInAs('bea@home.test', 'warm-house-9');
  await settled();
  session.signInAgain();
  hear('https://my.home.localhost/device/12');
  await signInAs('ann@home.test', 'warm-house-1');
  await expect.poll(() => navigator.leaveFor.mock.calls).toEqual([['/object/57'], ['/device/12']]);
});
