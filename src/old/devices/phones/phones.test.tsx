import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, pressEscape, step, texts, type } from '../../../ui/navigation/testStage';
import { openWindow } from '../testWindow';
import { typedPhone } from './phoneText';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([
    import('../ObjectWindow'),
    import('../kinds/notification'),
    import('./PhoneUsersPage'),
    import('./NewPhoneUserPage'),
    import('./PhoneUserPage'),
  ]);
});

const programme = 4301;
const user = (name: string, phone: string): JsonMap => ({
  name,
  phone_number: phone,
  call_alarm: 0,
  sms_alarm: 1,
  period_sms: 0,
  scurity_sms: 0,
});

async function open(config: JsonMap) {
  const { newRequests, ...window } = await openWindow((home) => {
    home.put(programme, 32768, 'Notifications', 3012, { config });
    return programme;
  });
  newRequests();
  /** The names and values of the commands since the last call. */
  const commands = () =>
    newRequests().flatMap(({ path, params: { token: _token, id_object: _id, ...values } }) =>
      path.includes('/task/') ? [[path.split('/').at(-1), values]] : [],
    );
  return { ...window, commands };
}

const field = (id: string) => [...document.querySelectorAll<HTMLInputElement>(`[data-testid="${id}"]`)].at(-1)!;

async function typeInto(id: string, text: string) {
  await step(() => field(id).focus());
  await type(field(id), text);
}

function fakeClocks() {
  const now = performance.now();
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  // The fake clock begins at 0, and an object ignores snapshots that are older than its last one.
  vi.advanceTimersByTime(now);
}

test('how often a controller reports is sent only if it has changed', async () => {
  const { commands } = await open({ cfg_alive: 8, cfg_gnotif: 1, cfg_atime: [7, 5] });
  expect(texts('[data-testid="notices.cfg_alive"] ~ *').join()).toBe('Automatic reports');
  expect(texts('[data-testid="notices.cfg_atime"] ~ *').join()).toContain('7:05');
  await press('notices.cfg_alive');
  await step(() => field('picker.wheel').dispatchEvent(new KeyboardEvent('keydown', { key: 'End', bubbles: true })));
  await press('picker.save');
  const command = 'send_notification_program_3x_system';
  expect(commands()).toEqual([[command, { cfg_alive: 9 }]]);
  await press('notices.cfg_alive');
  await press('picker.save');
  await press('notices.cfg_atime');
  await press('picker.save');
  await press('notices.state');
  expect(commands()).toEqual([[command, { cfg_gnotif: 0 }]]);
});

test('a new phone user takes the first free slot, and needs a complete number', async () => {
  const users = { 0: user('Otto', '+1'), 3: user('Vera', '79001234567') };
  const { cloud, home, commands, noticeTitles } = await open({ usr_tel: users });
  await press('notices.users');
  await press('linked.add');
  await press('phones.add');
  expect(noticeTitles).toEqual(['Enter a name']);
  await type(field('phones.name'), 'Gleb');
  await step(() => field('phones.phone').focus());
  expect(field('phones.phone').value).toBe('+');
  await press('phones.add');
  expect(noticeTitles.at(-1)).toBe('Enter a phone number');
  await type(field('phones.phone'), '8 900 111');
  expect(field('phones.phone').value).toBe('+8900111');
  await press('phones.add');
  expect(noticeTitles.at(-1)).toBe('Enter the whole phone number');
  await type(field('phones.phone'), '8 900 123-45-67');
  const isWarned = () => document.body.textContent.includes('While all of this is off');
  expect(isWarned()).toBe(true);
  await press('phones.hasCalls');
  expect([isWarned(), commands()]).toEqual([false, []]);
  home.set(programme, 'config.usr_tel', { ...users, 1: user('Ann', '+2') });
  let respond = () => {};
  cloud.fail('objects/get_object', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await press('phones.add');
  expect(field('phones.name').closest('[inert]')).not.toBeNull();
  respond();
  const flags = { sms_alarm: 0, call_alarm: 1, period_sms: 0, scurity_sms: 0 };
  await expect
    .poll(commands)
    .toEqual([
      ['send_phone_data_notification_program_3x_system', { number: 2, name: 'Gleb', phone: '+79001234567', ...flags }],
    ]);
  await expect.poll(() => texts('[data-testid="object.2"]')).toHaveLength(1);
});

test.each([
  ['keeps the slot of the first attempt', user('Gleb', '79001234567'), 0],
  ['takes another slot if another phone has filled the first one', user('Vera', '+79007654321'), 1],
])('a phone user who is added again after lost responses %s', async (_, there, number) => {
  const { cloud, home, holder, commands, noticeTitles } = await open({ usr_tel: {} });
  await press('notices.users');
  const fillIn = async () => {
    await press('linked.add');
    await type(field('phones.name'), 'Gleb');
    await type(field('phones.phone'), '+79001234567');
  };
  const addInVain = async () => {
    cloud.fail('task/send_phone_data_notification_program_3x_system', 'drop');
    noticeTitles.length = 0;
    await press('phones.add');
    await expect.poll(() => noticeTitles).toHaveLength(1);
  };
  await fillIn();
  await addInVain();
  await press('phones.cancel');
  await press('unsaved.drop');
  await fillIn();
  home.set(programme, 'config.usr_tel', { 0: there });
  await step(() => holder.reload());
  await addInVain();
  await type(field('phones.phone'), '+79001234560');
  commands();
  await press('phones.add');
  await expect.poll(commands).toMatchObject([[expect.anything(), { number }]]);
});

test("a new phone user doesn't take a slot that was freed here, but has been filled by another phone since", async () => {
  const { home, commands } = await open({ usr_tel: { 0: user('Otto', '+79001234567') } });
  for (const id of ['notices.users', 'object.0', 'phones.removeUser', 'phones.remove.confirm']) await press(id);
  home.set(programme, 'config.usr_tel.0', user('Vera', '+79007654321'));
  await press('linked.add');
  await type(field('phones.name'), 'Gleb');
  await type(field('phones.phone'), '+79001234560');
  commands();
  await press('phones.add');
  await expect.poll(commands).toMatchObject([[expect.anything(), { number: 1, name: 'Gleb' }]]);
});

test('nobody is removed if another phone gives the slot to somebody else while the user confirms', async () => {
  const { home, holder, commands } = await open({ usr_tel: { 0: user('Otto', '+79001234567') } });
  for (const id of ['notices.users', 'object.0', 'phones.removeUser']) await press(id);
  home.set(programme, 'config.usr_tel.0', user('Vera', '+79007654321'));
  await step(() => holder.reload());
  await press('phones.remove.confirm');
  expect(commands()).toEqual([]);
});

test.each([
  ['while the app is hidden', false],
  ['after a slow response', true],
])('the user is told if another phone takes the slot of a new phone user, even %s', async (_, isSlow) => {
  const { cloud, home, holder, commands, noticeTitles, lifecycle } = await open({ usr_tel: {} });
  await press('notices.users');
  await press('linked.add');
  await type(field('phones.name'), 'Gleb');
  await type(field('phones.phone'), '+79001234567');
  fakeClocks();
  let respond = () => {};
  const late = new Promise<void>((resolve) => (respond = resolve));
  cloud.fail('task/send_phone_data_notification_program_3x_system', { late });
  await press('phones.add');
  await expect.poll(commands).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(isSlow ? 4000 : 0);
  respond();
  await expect.poll(() => texts('[data-testid="phones.add"]')).toEqual([]);
  await vi.advanceTimersByTimeAsync(5000);
  home.set(programme, 'config.usr_tel.0', user('Vera', '+79007654321'));
  await step(() => (lifecycle.isActive = isSlow));
  for (let polls = 0; polls < 5; polls++) {
    await vi.advanceTimersByTimeAsync(4000);
    await holder.reload().catch(() => {});
  }
  await step(() => (lifecycle.isActive = true));
  await expect.poll(() => noticeTitles).toEqual(['Gleb isn’t on the list: add the user again']);
});

test("editing a new phone user soon isn't mistaken for a change from another phone", async () => {
  const { home, holder, noticeTitles } = await open({ usr_tel: {} });
  await press('notices.users');
  await press('linked.add');
  await type(field('phones.name'), 'Gelb');
  await type(field('phones.phone'), '+79001234567');
  fakeClocks();
  await press('phones.add');
  await expect.poll(() => texts('[data-testid="object.0"]')).toHaveLength(1);
  home.set(programme, 'config.usr_tel.0', user('Gelb', '+79001234567'));
  await vi.advanceTimersByTimeAsync(12_000);
  await press('object.0');
  await typeInto('phones.name', 'Gleb');
  await typeInto('phones.phone', '+79007654321');
  await press('nav.back');
  // The cloud reports the edit only later.
  await vi.advanceTimersByTimeAsync(5000);
  home.set(programme, 'config.usr_tel.0', user('Gleb', '+79007654321'));
  await vi.advanceTimersByTimeAsync(25_000);
  await step(() => holder.reload());
  expect(noticeTitles).toEqual([]);
});

test('a new phone user is added even if the app goes to the background at once', async () => {
  const { cloud, commands, lifecycle } = await open({ usr_tel: {} });
  await press('notices.users');
  await press('linked.add');
  await type(field('phones.name'), 'Gleb');
  await type(field('phones.phone'), '+79001234567');
  let answer = () => {};
  cloud.fail('objects/get_object', { late: new Promise<void>((resolve) => (answer = resolve)) });
  await press('phones.add');
  await step(() => (lifecycle.isActive = false));
  answer();
  await expect.poll(commands).toMatchObject([[expect.anything(), { name: 'Gleb' }]]);
});

test('the user is told if another phone has taken the last slot for a new phone user', async () => {
  const { home, commands, noticeTitles } = await open({ usr_tel: {} });
  await press('notices.users');
  await press('linked.add');
  await type(field('phones.name'), 'Gleb');
  await type(field('phones.phone'), '+79001234567');
  const users = Array.from({ length: 10 }, (_, at) => user(`User ${at}`, '+79007654321'));
  home.set(programme, 'config.usr_tel', { ...users });
  await press('phones.add');
  await expect.poll(() => noticeTitles).toEqual(['There is no room for another user']);
  expect([field('phones.name').value, commands()]).toEqual(['Gleb', []]);
});

test('going back from a new phone user asks whether to add them, unless nothing was typed', async () => {
  const { commands } = await open({ usr_tel: {} });
  await press('notices.users');
  for (const answer of [undefined, 'unsaved.drop', 'unsaved.save']) {
    await press('linked.add');
    await step(() => field('phones.phone').focus());
    if (answer) {
      await type(field('phones.name'), answer);
      await type(field('phones.phone'), '+79001234567');
    }
    await press('phones.cancel');
    if (answer) await press(answer);
    await expect.poll(() => texts('[data-testid="phones.cancel"]')).toEqual([]);
  }
  expect(commands()).toMatchObject([[expect.anything(), { number: 0, name: 'unsaved.save' }]]);
});

test("a missing number that wasn't touched is neither sent nor asked for", async () => {
  const { commands, noticeTitles } = await open({ usr_tel: { 4: user('Otto ', '') } });
  await press('notices.users');
  await press('object.4');
  await step(() => field('phones.phone').focus());
  await press('nav.back');
  expect([commands(), noticeTitles]).toEqual([[], []]);
});

test('a switch is sent at once, a name when the page closes, and an incomplete number never', async () => {
  const { commands, noticeTitles } = await open({ usr_tel: { 4: user('Otto', '+123') } });
  const leave = () => press('nav.back');
  const saved = (changes: JsonMap) => [
    'send_phone_data_notification_program_3x_system',
    { number: 4, name: 'Otto', phone: '+123', sms_alarm: 1, call_alarm: 0, period_sms: 0, scurity_sms: 0, ...changes },
  ];
  await press('notices.users');
  await press('object.4');
  await press('phones.hasCalls');
  expect(commands()).toEqual([saved({ call_alarm: 1 })]);
  await leave();
  expect(commands()).toEqual([]);

  await press('object.4');
  await typeInto('phones.name', 'Otto S.');
  await typeInto('phones.phone', '+79001234567');
  await pressEscape(field('phones.phone'));
  expect(field('phones.phone').value).toBe('+123');
  await typeInto('phones.phone', '');
  expect(commands()).toEqual([]);
  await leave();
  await expect.poll(commands).toEqual([saved({ call_alarm: 1, name: 'Otto S.' })]);
  await press('object.4');
  await typeInto('phones.name', 'Otto');
  await typeInto('phones.phone', '+7900555');
  await leave();
  await expect.poll(commands).toEqual([saved({ call_alarm: 1 })]);
  expect(noticeTitles).toEqual(['Enter a phone number', 'Enter the whole phone number']);
});

test.each([
  ['+', ''],
  ['+89001234567', '+79001234567'],
  ['+9001234567', '+79001234567'],
  ['+375291234567', '+375291234567'],
  ['+84912345678', '+84912345678'],
])('a number typed as %j is dialled as %j', (typed, dialled) => {
  expect(typedPhone(typed)).toBe(dialled);
});

test('a switch keeps the others as another phone has just set them, even if the cloud writes them as strings', async () => {
  const { home, commands } = await open({
    usr_tel: { 4: { ...user('Otto', '+123'), call_alarm: '0', period_sms: '0' } },
  });
  await press('notices.users');
  await press('object.4');
  home.set(programme, 'config.usr_tel.4.period_sms', '1');
  await press('phones.hasCalls');
  await expect.poll(commands).toMatchObject([[expect.anything(), { call_alarm: 1, period_sms: 1 }]]);
});

test('a name that was sent with a switch gives way to a later change from another phone', async () => {
  const { commands, holder } = await open({ usr_tel: { 4: user('Otto', '+123') } });
  await press('notices.users');
  await press('object.4');
  await typeInto('phones.name', 'Oto');
  await step(() => field('phones.name').blur());
  await press('phones.hasCalls');
  expect(commands()).toMatchObject([[expect.anything(), { name: 'Oto', call_alarm: 1 }]]);
  await step(() => holder.setValue('config.usr_tel.4.name', 'Otto S.'));
  expect(field('phones.name').value).toBe('Otto S.');
  await press('nav.back');
  expect(commands()).toEqual([]);
});

test('a name whose request got lost stays on the page, and is sent again when the user leaves', async () => {
  const { cloud, commands, noticeTitles } = await open({ usr_tel: { 4: user('Otto', '+123') } });
  await press('notices.users');
  await press('object.4');
  await typeInto('phones.name', 'Otto S.');
  await step(() => field('phones.name').blur());
  cloud.fail('task/send_phone_data_notification_program_3x_system', 'drop');
  await press('phones.hasCalls');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(field('phones.name').value).toBe('Otto S.');
  commands();
  await press('nav.back');
  await expect.poll(commands).toMatchObject([[expect.anything(), { name: 'Otto S.', call_alarm: 0 }]]);
});

test.each([
  ['with the number that another phone has just set', { 4: user('Otto', '+79007654321') }, [{ phone: '+79007654321' }]],
  ['not at all after another phone has removed the user', [], []],
])('a switch of a phone user is sent %s', async (_, there, expected) => {
  const { home, commands } = await open({ usr_tel: { 4: user('Otto', '+79001234567') } });
  await press('notices.users');
  await press('object.4');
  home.set(programme, 'config.usr_tel', there);
  await press('phones.hasCalls');
  await expect.poll(() => texts('[data-testid="phones.hasCalls"]')).toHaveLength(expected.length);
  await expect.poll(commands).toMatchObject(expected.map((user) => [expect.anything(), { ...user, call_alarm: 1 }]));
});

test('a tap on a push notification in the middle of typing a number keeps the stored number', async () => {
  const { commands, tapPush } = await open({ usr_tel: { 4: user('Otto', '+79001234567') } });
  await press('notices.users');
  await press('object.4');
  await typeInto('phones.name', 'Otto S.');
  await typeInto('phones.phone', '+7911');
  await tapPush();
  await expect.poll(commands).toMatchObject([[expect.anything(), { name: 'Otto S.', phone: '+79001234567' }]]);
});

test('a text that was finished, also by Enter, is sent when the app goes to the background; a half-typed one stays', async () => {
  const { commands, lifecycle } = await open({ usr_tel: { 4: user('Otto', '+79001234567') } });
  await press('notices.users');
  await press('object.4');
  await typeInto('phones.phone', '+79119876543');
  await typeInto('phones.name', 'Ot');
  await step(() => (lifecycle.isActive = false));
  expect(commands()).toMatchObject([[expect.anything(), { name: 'Otto', phone: '+79119876543' }]]);
  expect(field('phones.name').value).toBe('Ot');
  await step(() => (lifecycle.isActive = true));
  await type(field('phones.name'), 'Otto S.');
  await press('nav.back');
  await expect.poll(commands).toMatchObject([[expect.anything(), { name: 'Otto S.', phone: '+79119876543' }]]);
  await press('object.4');
  await typeInto('phones.name', 'Otto');
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
  await step(() => field('phones.name').dispatchEvent(enter));
  await step(() => (lifecycle.isActive = false));
  expect(commands()).toMatchObject([[expect.anything(), { name: 'Otto' }]]);
});
