import { beforeAll, expect, test } from 'vitest';
import { ann, makeDevice } from '../../../tests/device';
import { loseAnswer } from '../../../tests/home';
import { Hub } from '../../core/hub';
import { SavedCameras } from '../../core/settings/cameras';
import { RecentSearches } from '../../core/settings/recentSearches';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { route } from '../../ui/navigation/navigator';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import AccountRemovalPage from './AccountRemovalPage';
import { changeEmail } from './changeEmail';
import { changePassword } from './changePassword';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

async function signedIn(account = ann) {
  const device = makeDevice();
  const app = await device.start();
  await device.signIn(app, account);
  app.login.openHome();
  const surroundings = {
    routes: (address: string) => route(address, () => <p>{address}</p>, {}),
    redirect: (address: string) => (app.session.state === 'signedIn' ? address : '/login'),
    session: () => app.session.counter,
    address: { show() {} },
    back: { listen: () => () => {} },
    exit() {},
  };
  const navigator = await drawNavigator(app, surroundings);
  return { ...device, app, navigator };
}

async function type(id: string, text: string) {
  const input = document.querySelector<HTMLInputElement>(`[data-testid="${id}"]`)!;
  await step(() => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, text);
    input.dispatchEvent(new Event('input', { bubbles: true }));
  });
}

const said = () => texts('[role=alert]').join();

test('a new password is checked before it is sent, and the typed text survives a refusal', async () => {
  const { app, navigator, sent } = await signedIn();
  await step(() => void changePassword(navigator, app));
  sent();
  const save = () => press('account.password.save');
  await save();
  expect(said()).toBe('Enter old password');
  await type('account.password.old', 'warm-house-9');
  for (const unfit of ['seven-7', 'x'.repeat(26), 'with space', 'пароль-12']) {
    await type('account.password.new', unfit);
    await save();
    expect(said()).toBe('Use 8–25 Latin letters, digits or allowed symbols.');
  }
  await type('account.password.new', 'eight-88');
  await save();
  expect([said(), sent()]).toEqual(['Passwords do not match.', []]);

  await type('account.password.confirm', 'eight-88');
  await save();
  await expect.poll(said).toBe('Wrong password');
  await type('account.password.old', 'warm-house-1');
  await save();
  await expect.poll(() => app.session.state).toBe('signedOut');
  expect(texts('p')).toEqual(['/login', 'Password changed. Sign in again.']);
  await press('Close');
  expect(texts('p')).toEqual(['/login']);
});

test.each([
  { who: 'nobody else', state: 'signedOut', shown: ['/login', 'Password changed. Sign in again.'] },
  { who: 'Otto', state: 'signedIn', shown: ['/login'] },
])(
  'a change of the password is completed even if the cloud ends the session before it responds; $who has signed in since',
  async (given) => {
    const { app, navigator, cloud, signIn } = await signedIn();
    await step(() => void changePassword(navigator, app));
    await type('account.password.old', 'warm-house-1');
    await type('account.password.new', 'eight-88');
    await type('account.password.confirm', 'eight-88');
    let answer = () => {};
    cloud.fail('users/password', { late: new Promise<void>((resolve) => (answer = resolve)) });
    await press('account.password.save');
    await step(() => app.session.signOut('endedByServer'));
    await expect.poll(() => [app.access.cabinet, texts('p')]).toEqual(['new', ['/login']]);
    if (given.who === 'Otto') {
      await signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
      await step(() => app.login.openHome());
    }
    answer();
    await expect.poll(() => cloud.accounts[0]!.password).toBe('eight-88');
    await step(() => new Promise((resolve) => setTimeout(resolve, 20)));
    await expect
      .poll(() => [app.access.cabinet, app.session.state, texts('p')])
      .toEqual(['old', given.state, given.shown]);
  },
);

test('the refusal of a new password is reported even after its form was left', async () => {
  const { app, navigator, cloud } = await signedIn();
  await step(() => void changePassword(navigator, app));
  await type('account.password.old', 'warm-house-9');
  await type('account.password.new', 'eight-88');
  await type('account.password.confirm', 'eight-88');
  let answer = () => {};
  cloud.fail('users/password', { late: new Promise<void>((resolve) => (answer = resolve)) });
  await press('account.password.save');
  await step(() => navigator.back());
  answer();
  await expect.poll(() => app.notices.current?.title).toBe('Change password: Wrong password');
});

test('the old cabinet’s page reports a wrong password and a server that is down, but not an ended session', async () => {
  const { app, cloud, navigator } = await signedIn({ email: 'otto@home.test', password: 'warm-house-2' });
  await step(() => void changePassword(navigator, app));
  await expect.poll(() => document.querySelector('input')).not.toBeNull();
  for (const [id, text] of Object.entries({ old: 'warm-house-1', new: 'warm-house-9', confirm: 'warm-house-9' }))
    await type(`account.password.${id}`, text);
  await press('Save');
  await expect.poll(() => app.notices.current?.title).toBe('Wrong login or password (5000010002)');
  cloud.fail('user/change_password', { status: 502 });
  await press('Save');
  const doubt = 'Server did not respond. The new password may already be in force.';
  await expect.poll(() => app.notices.current?.title).toBe(doubt);
  app.notices.hide();
  cloud.signOut(app.access.token);
  await press('Save');
  await expect.poll(() => app.session.needsSignIn).toBe(true);
  expect(app.notices.current).toBeUndefined();
});

test('the old cabinet’s page masks a password in a response, and leaves a moved account to the app', async () => {
  const { app, cloud, navigator } = await signedIn({ email: 'otto@home.test', password: 'warm-house-2' });
  const { messages, notices } = app;
  void messages.release();
  await step(() => void changePassword(navigator, app));
  await expect.poll(() => document.querySelector('input')).not.toBeNull();
  for (const [id, text] of Object.entries({ old: 'warm-house-2', new: 'warm-house-9', confirm: 'warm-house-9' }))
    await type(`account.password.${id}`, text);
  cloud.fail('user/change_password', { body: '{"success":false,"password":"warm-house-9"}' });
  await press('Save');
  await expect.poll(() => notices.current?.title).toBe('{"success":false\r\n"password":"•••"}');
  notices.hide();
  cloud.fail('user/change_password', { error: 5000010118 });
  await press('Save');
  await expect.poll(() => messages.current?.message.id).toBe('va3-moved');
  expect(notices.current).toBeUndefined();
});

test('the question whether to remove the old cabinet’s account stays until the account is removed', async () => {
  const { cloud, navigator } = await signedIn({ email: 'otto@home.test', password: 'warm-house-2' });
  await step(() => void navigator.push(AccountRemovalPage, {}));
  await press('account.delete');
  let answer = () => {};
  const late = new Promise<void>((resolve) => (answer = resolve));
  cloud.fail('DELETE v1/users/account', { error: 5000010002, late });
  await press('account.delete.confirm');
  await step(() => navigator.back());
  answer();
  await expect.poll(() => texts('[role=alert]')).toEqual(['Wrong login or password (5000010002)']);
  await press('account.delete.confirm');
  await expect.poll(() => texts('h2')).toContain('Account removal');
});

test('the form for a new password closes when the cloud ends the session', async () => {
  const { app, navigator } = await signedIn();
  await step(() => void changePassword(navigator, app));
  expect(texts('form').length).toBe(1);
  await step(() => app.session.signOut('endedByServer'));
  await expect.poll(() => [texts('form'), texts('p')]).toEqual([[], ['/login']]);
});

test('the e-mail can be changed before the settings have loaded, and a pending change resumes at its code', async () => {
  const { app, navigator, cloud, stored } = await signedIn();
  const hub = new Hub(app);
  const cameras = new SavedCameras(app.platform.preferences, app.platform.secureStore);
  await cameras.put('ann@home.test', { uid: 'c1', name: 'Gate', type: 'brand', password: 'p1' });
  const recent = (email: string) => new RecentSearches(app.platform.preferences, app.access.address, email);
  await recent('ann@home.test').add(610);
  const open = () => step(() => void changeEmail(navigator, app, hub));
  await open();
  expect(texts('form p')).toEqual(['Current address: ann@home.test']);
  await type('account.email.new', 'new@home.test');
  await press('account.email.send');
  await expect.poll(() => document.querySelector('[data-testid="account.email.code"]')).not.toBeNull();
  await press('decision.cancel');

  await open();
  await expect.poll(() => document.querySelector('[data-testid="account.email.code"]')).not.toBeNull();
  await type('account.email.code', '000000');
  await press('account.email.confirm');
  await expect.poll(said).toBe('Confirmation code is invalid');
  await press('account.email.other');
  expect(said()).toBe('');
  await press('account.email.cancel');
  await type('account.email.code', `https://home.test/?code=${cloud.mails[0]!.code}`);
  loseAnswer(app);
  await press('account.email.confirm');
  await expect.poll(said).toBe('Server did not respond. Try again.');
  await press('account.email.confirm');
  await expect.poll(() => document.querySelector('[data-testid="account.email.done"]')).not.toBeNull();
  expect([app.session.account?.email, (await stored()).account.email]).toEqual(['new@home.test', 'new@home.test']);
  expect(await cameras.load('new@home.test')).toMatchObject([{ uid: 'c1', password: 'p1' }]);
  const found = recent('new@home.test');
  await found.load();
  expect(found.ids).toEqual([610]);
});
