import { observable, runInAction, when } from 'mobx';
import { beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { Refusal } from '../../../cloud/answers';
import { ann, makeDevice } from '../../../tests/device';
import { buildSettings } from '../../platform/buildSettings';
import { memoryPlatform } from '../../platform/memoryPlatform';
import type { JsonMap } from '../json/json';
import { loadTexts } from '../texts/translate';
import type { LoginFlow } from './loginFlow';

const { newCabinet, oldCabinet } = buildSettings;

beforeAll(() => loadTexts('ru', memoryPlatform().readAsset));

describe('a sign-in by password', () => {
  test('asks both cabinets at once, enters the new one, and keeps the token apart', async () => {
    const { cloud, start, signIn, stored, sent } = makeDevice();
    const app = await start();
    const { epoch } = app.access;
    let answer = () => {};
    const late = new Promise<void>((resolve) => (answer = resolve));
    for (const path of ['auth/login/email', 'user/login']) cloud.fail(path, { late });
    const signedIn = signIn(app);
    // The first request would time out after 10 s.
    await expect.poll(() => cloud.calls, { timeout: 5000 }).toHaveLength(2);
    expect(sent().toSorted()).toEqual(['api.home.localhost user/login', 'my.home.localhost auth/login/email']);
    answer();
    await signedIn;
    expect([app.login.phase, app.access.epoch, sent()]).toEqual(['entered', epoch + 1, []]);
    expect(await stored()).toMatchObject({
      account: { email: ann.email, admin: 0, rememberme: 0 },
      settings: { app_version: 2, serverUrl: newCabinet.production },
      token: app.access.token,
    });
    app.login.openHome();
    expect([app.session.state, app.login.fields.password]).toEqual(['signedIn', '']);
  });

  test('enters the new one without waiting for the old one', async () => {
    const { cloud, start, signIn } = makeDevice();
    const app = await start();
    cloud.fail('user/login', 'hang');
    await signIn(app);
    expect([app.login.phase, app.access.cabinet]).toEqual(['entered', 'new']);
  });

  test('after a move between the cabinets greets the user once the home stands', async () => {
    const { cloud, start, signIn, stored } = makeDevice();
    const answer = { token: cloud.signIn(ann.email, 'new'), ze2_migrated: true };
    cloud.newCabinet('POST', 'auth/login/email', () => answer, { open: true });
    const app = await start();
    await signIn(app);
    expect((await stored()).settings.va3_accounts).toEqual({ [ann.email]: newCabinet.production });
    expect(app.messages.current).toBeUndefined();
    void app.messages.release();
    await when(() => app.messages.current?.message.id === `ze2-migrated:${ann.email}`);
  });

  test('keeps what was typed when both refuse, and says why', async () => {
    const { start, signIn } = makeDevice();
    const app = await start();
    await signIn(app, { ...ann, password: 'warm-house-9' });
    expect(app.login.message?.title).toBe('Неверный логин или пароль');
    expect(app.login.fields).toMatchObject({ email: ann.email, password: 'warm-house-9' });
  });

  test('enters the only cabinet that knows the account, though its answer has an empty list of errors', async () => {
    const { cloud, start, signIn } = makeDevice();
    const token = cloud.signIn(ann.email, 'new');
    cloud.newCabinet('POST', 'auth/login/email', () => ({ token, exceptions: [] }), { open: true });
    cloud.fail('user/login', { status: 502 });
    const app = await start();
    await signIn(app);
    expect([app.login.phase, app.access.cabinet]).toEqual(['entered', 'new']);
  });

  test.each(['drop', { status: 502 }] as const)(
    'says that the password may be right if the old cabinet refuses it and the new one has not responded: %j',
    async (failure) => {
      const { cloud, start, signIn } = makeDevice();
      const app = await start();
      cloud.fail('auth/login/email', failure);
      await signIn(app, { email: 'vera@home.test', password: 'warm-house-4' });
      expect(app.login.message?.title).toMatch(/Неверный логин или пароль.*\nОдин из серверов не ответил/);
    },
  );

  test.each([{ old: 'hang' }, { old: { error: 5000010002 } }, { old: { late: 0 } }] as const)(
    'that the phone has cut off in the background goes on once the app is back; the old cabinet: $old',
    async ({ old }) => {
      vi.useFakeTimers();
      onTestFinished(() => void vi.useRealTimers());
      const lifecycle = observable({ isActive: true });
      const { cloud, start, signIn } = makeDevice({ lifecycle });
      const app = await start();
      cloud.fail('auth/login/email', 'hang');
      cloud.fail('user/login', old);
      const signedIn = signIn(app);
      await vi.advanceTimersByTimeAsync(100);
      runInAction(() => (lifecycle.isActive = false));
      await vi.advanceTimersByTimeAsync(20_000);
      expect([app.login.phase, cloud.calls.length]).toEqual(['loading', 2]);
      runInAction(() => (lifecycle.isActive = true));
      await signedIn;
      expect([app.login.phase, app.access.cabinet]).toEqual(['entered', 'new']);
    },
  );

  test('enters the new cabinet though its first answer got lost and the old one lets the user in, too', async () => {
    const { cloud, start, signIn } = makeDevice();
    const app = await start();
    cloud.fail('auth/login/email', 'drop');
    await signIn(app);
    expect([app.login.phase, app.access.cabinet]).toEqual(['entered', 'new']);
  });

  test('to the old cabinet waits 10 s at most for a new one that hangs', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { cloud, start, signIn } = makeDevice();
    const app = await start();
    for (let attempt = 0; attempt < 2; attempt++) cloud.fail('auth/login/email', 'hang');
    void signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
    await vi.advanceTimersByTimeAsync(10_100);
    expect([app.login.phase, app.access.cabinet]).toEqual(['entered', 'old']);
  });

  test('says that the old cabinet is out of reach if the new one refers to it', async () => {
    const { cloud, start, signIn } = makeDevice();
    const app = await start();
    cloud.fail('user/login', 'drop');
    await signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
    expect(app.login.message?.title).toBe('Нет соединения приложения с сервером.');
  });

  test.each(['now', 'earlier'])(
    'says that only the old cabinet lets the user in, but only after a move to the new one; here: %s',
    async (time) => {
      const { start, signIn } = makeDevice();
      const app = await start();
      const otto = { email: 'otto@home.test', password: 'warm-house-2' };
      await app.session.useServer('new', newCabinet.production);
      await signIn(app, otto);
      // Would wait for the user if there were a message.
      await app.messages.release();
      if (time === 'now') await app.login.moveTo(newCabinet.production);
      else await app.settings.change({ movedAccounts: new Map([[otto.email, newCabinet.production]]) });
      await signIn(app, otto);
      expect(app.access.cabinet).toBe('old');
      void app.messages.release();
      await when(() => app.messages.current?.message.title === 'Вы в старом кабинете');
    },
  );

  test('that is cancelled at the access code is signed out', async () => {
    const { start, signIn, stored } = makeDevice();
    const app = await start();
    await signIn(app);
    await app.login.cancel();
    expect([app.login.phase, app.session.state, app.session.counter]).toEqual(['idle', 'signedOut', 0]);
    expect(await stored()).toMatchObject({ account: null, token: undefined });
  });

  test.each([
    [newCabinet.develop, newCabinet.develop],
    ['http://elsewhere.test', newCabinet.production],
  ])('of an account that has moved to %s goes on there with the same password', async (movedTo, address) => {
    const { cloud, start, signIn, stored } = makeDevice();
    const app = await start();
    cloud.account(ann.email, 'old')!.movedTo = movedTo;
    cloud.fail('auth/login/email', { error: 3004 });
    await signIn(app);
    expect([app.login.phase, app.login.message]).toEqual(['idle', undefined]);
    await when(() => app.messages.current !== undefined);
    expect(app.messages.current!.message).toMatchObject({ id: 'va3-moved', kind: 'blocking' });
    app.login.setField('password', '');
    app.messages.current!.close(true);
    await when(() => app.login.phase === 'entered');
    expect(app.access.address).toBe(address);
    expect((await stored()).settings.va3_accounts).toEqual({ [ann.email]: address });
  });

  test('in the new cabinet only, of an account that is still in the old one, leads back there', async () => {
    const { start, signIn, sent } = makeDevice();
    const app = await start();
    for (let tap = 0; tap < 10; tap++) app.login.tapLogo();
    await app.session.useServer('new', newCabinet.production);
    await signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
    expect(sent()).toEqual(['my.home.localhost auth/login/email']);
    expect(app.login.message?.title).toContain('ЛК2');
    expect(app.access).toMatchObject({ cabinet: 'old', address: oldCabinet.production });
  });
});

test('a guest leaves no account behind, and the old cabinet is asked three times', async () => {
  const { cloud, start, stored } = makeDevice();
  const { login, session } = await start();
  for (let call = 0; call < 5; call++) cloud.fail('user/demo_login', 'drop');
  await login.signInAsGuest();
  expect([login.phase, session.isDemo]).toEqual(['idle', false]);
  await login.signInAsGuest();
  expect([login.phase, session.isDemo]).toEqual(['entered', true]);
  expect((await stored()).account).toBeNull();
});

test('says what is missing in an answer that lets nobody in', async () => {
  const { cloud, start } = makeDevice();
  const { login, session } = await start();
  await session.useServer('new', newCabinet.production);
  const titles = [];
  for (const enter of [
    () => login.signInAsGuest(),
    () => login.signInByQr('', newCabinet.production),
    () => login.signInByQr('a token', newCabinet.production),
  ]) {
    cloud.fail('auth/login/demo', { body: '{}' });
    cloud.fail('users/settings', { body: '{}' });
    await enter();
    titles.push(login.message?.title);
  }
  expect(titles).toEqual(['Некорректный ответ демо-входа: нет токена.', 'Missing QR token', 'Missing QR account']);
});

test.each([
  ['auth/login/demo', 'signInAsGuest'],
  ['users', 'register'],
] as const)('says that the server is down when %s fails', async (path, enter) => {
  const { cloud, start } = makeDevice();
  const { login, session } = await start();
  await session.useServer('new', newCabinet.production);
  cloud.fail(path, { status: 502 });
  await login[enter]();
  expect(login.message).toEqual({ title: 'Не удалось связаться с сервером. Попробуйте ещё раз.' });
});

test.each<[string, string, (login: LoginFlow) => Promise<void>, string]>([
  [
    'a registration',
    'users',
    (login) => login.register(),
    'Проверьте интернет и попробуйте войти: возможно, всё получилось.',
  ],
  [
    'a confirmation',
    'auth/email',
    (login) => login.openLink({ kind: 'confirm', code: '1' }),
    'Проверьте интернет и попробуйте войти: возможно, всё получилось.',
  ],
  ['a new password', 'auth/password', (login) => login.setPassword(), 'Возможно, новый пароль уже действует.'],
])('says that %s may have worked if its answer got lost', async (_, path, send, hint) => {
  const { cloud, start } = makeDevice();
  const { login, session } = await start();
  await session.useServer('new', newCabinet.production);
  login.link = { code: '1', address: newCabinet.production };
  cloud.fail(path, 'drop');
  await send(login);
  expect(login.message).toEqual({ title: `Сервер не ответил. ${hint}` });
});

test.each([
  ['old', 'Электронная почта аккаунта ещё не подтверждена'],
  ['new', 'Проверьте почту'],
] as const)('an account registered in the %s cabinet waits for its confirmation', async (cabinet, title) => {
  const { cloud, start, signIn } = makeDevice();
  const app = await start();
  const { login, session } = app;
  await session.useServer(cabinet, buildSettings[`${cabinet}Cabinet`].production);
  const eve = { email: 'eve@home.test', password: 'warm-house-5' };
  login.show('registration');
  login.setField('email', eve.email);
  login.setField('password', eve.password);
  await login.register();
  expect(login).toMatchObject({
    form: 'login',
    notice: 'registrationEmailSent',
    fields: { email: '', password: '' },
  });

  await signIn(app, eve);
  expect([login.phase, login.message?.title]).toEqual(['idle', expect.stringContaining(title)]);
  await login.openLink({ kind: 'confirm', code: cloud.mails.at(-1)!.code });
  await signIn(app, eve);
  expect(login.phase).toBe('entered');
});

test.each([
  ['old', 'new'],
  ['new', 'old'],
] as const)('the %s cabinet’s form requests a new password for the %s one, too', async (cabinet, otherCabinet) => {
  const { cloud, start } = makeDevice();
  const { login, session } = await start();
  await session.useServer(cabinet, buildSettings[`${cabinet}Cabinet`].production);
  login.setField('email', 'nobody@home.test');
  await login.recover();
  expect(login.message).toEqual({ title: 'Аккаунт с таким адресом не найден.' });

  cloud.addAccount('nina@home.test', 'warm-house-6', [otherCabinet]);
  login.setField('email', 'nina@home.test');
  await login.recover();
  expect([login.notice, cloud.mails.at(-1)?.to]).toEqual(['recoveryEmailSent', 'nina@home.test']);
});

test('a registration for an e-mail of the old cabinet leads to the sign-in there', async () => {
  const { start } = makeDevice();
  const { login, session } = await start();
  await session.useServer('new', newCabinet.production);
  login.show('registration');
  login.setField('email', 'otto@home.test');
  login.setField('password', 'warm-house-7');
  await login.register();
  expect(login).toMatchObject({ form: 'login', fields: { email: 'otto@home.test', password: '' } });
  expect(login.message?.title).toContain('ЛК2');
});

describe('a link from an e-mail', () => {
  async function askForPassword(device: ReturnType<typeof makeDevice>) {
    const app = await device.start();
    await app.session.useServer('new', newCabinet.production);
    app.login.setField('email', ann.email);
    await app.login.recover();
    return { app, code: device.cloud.mails.at(-1)!.code };
  }

  test.each([
    ['https://elsewhere.test', newCabinet.production],
    [undefined, newCabinet.production],
    [newCabinet.develop, newCabinet.develop],
  ])('that names %s changes the password at %s', async (address, server) => {
    const device = makeDevice();
    const { app, code } = await askForPassword(device);
    const { login, access } = app;
    device.sent();
    await login.openLink({ kind: 'reset', code, address });
    expect([login.form, login.phase, access.address]).toEqual(['newPassword', 'idle', server]);
    login.setField('password', 'warm-house-8');
    await Promise.all([login.setPassword(), login.setPassword()]);
    expect([login.form, login.notice]).toEqual(['login', 'passwordChanged']);
    expect(device.sent()).toEqual(Array(2).fill(`${new URL(server).hostname} auth/password`));
    expect(device.cloud.account(ann.email, 'new')!.password).toBe('warm-house-8');
  });

  test('that is used up says so', async () => {
    const { cloud, start } = makeDevice();
    const { login } = await start();
    await login.openLink({ kind: 'reset', code: '1' });
    expect([login.form, login.message?.title]).toEqual(['newPassword', 'Ссылка недействительна или устарела.']);
    cloud.fail('auth/password', { error: 9999 });
    await login.openLink({ kind: 'reset', code: '1' });
    expect(login.message?.title).toBe('Ошибка сервера (HTTP 400).');
  });

  test('that is used up lets a sign-in go on, and says so over it', async () => {
    const { start, signIn } = makeDevice();
    const app = await start();
    await signIn(app);
    const { login, notices } = app;
    await login.openLink({ kind: 'reset', code: '1' });
    expect([login.phase, login.message, notices.current?.title]).toEqual([
      'entered',
      undefined,
      'Ссылка недействительна или устарела.',
    ]);
  });

  test('confirms once, and is tried again after a failure', async () => {
    const { cloud, start, sent } = makeDevice();
    const { login } = await start();
    cloud.newCabinet('POST', 'auth/email', () => ({}), { open: true });
    cloud.fail('auth/email', { status: 500 });
    const open = () => login.openLink({ kind: 'confirm', code: '123456' });
    await open();
    expect(login.message?.title).toBe('Ошибка сервера (HTTP 500).');
    await Promise.all([open(), open()]);
    expect([login.message, login.notice, sent().length]).toEqual([undefined, 'accountActivated', 2]);
    await login.openLink({ kind: 'reset', code: '1' });
    await open();
    expect(sent()).toEqual(['my.home.localhost auth/password']);
  });

  test.each(['signIn', 'signInAsAdmin', 'signInAsGuest'] as const)(
    'ends the session, and wins over "%s" that is on its way',
    async (wayIn) => {
      const device = makeDevice();
      const { app, code } = await askForPassword(device);
      const { login, session, admin } = app;
      login.setField('email', 'ada@home.test');
      login.setField('password', 'warm-house-3');
      device.cloud.delay = 20;
      const signedIn = login[wayIn]();
      await login.openLink({ kind: 'reset', code });
      await signedIn;
      expect([login.form, login.phase, session.state, admin.isSignedIn]).toEqual([
        'newPassword',
        'idle',
        'signedOut',
        false,
      ]);
      expect((await device.stored()).account).toBeNull();
    },
  );
});

test('no password gets into the log, a notice or a message', async () => {
  const lines: unknown[] = [];
  const log = vi.spyOn(console, 'debug').mockImplementation((line) => void lines.push(line));
  const { cloud, start, signIn } = makeDevice();
  const app = await start();
  const repeat = ({ params }: { params: JsonMap }) => new Refusal({ message: JSON.stringify(params) }, 400);
  cloud.newCabinet('POST', 'auth/login/email', repeat, { open: true });
  cloud.oldCabinet('user/login', repeat, { open: true });
  await signIn(app, { ...ann, password: 'secret-77' });
  await app.login.register();
  log.mockRestore();
  const told = JSON.stringify([lines, app.login.message, app.notices.current]);
  expect(lines.length).toBeGreaterThan(2);
  expect(told).not.toContain('secret-77');
});
