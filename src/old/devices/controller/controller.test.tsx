import { runInAction } from 'mobx';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { otto } from '../../../../cloud/fixtures/oldControllers';
import type { JsonMap } from '../../../core/json/json';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { press, step, texts, type } from '../../../ui/navigation/testStage';
import { isOn, openWindow } from '../testWindow';
import { bindClock } from './changes';
import { secondsOf } from './clock';
import { gsmRowHelp, offlineHelp } from './hints';
import { systemOf } from './system';

beforeAll(async () => {
  await loadTexts('en', memoryPlatform().readAsset);
  // Lazy-loaded modules can take long to import on a busy machine.
  await Promise.all([import('../ObjectWindow'), import('../kinds/system'), import('./BackupsPage')]);
});

const cottage = 3012;
const refusal = { error: 5000010034 };

/** Opens the window of a controller that accepts all commands, but never reports their changes. */
const openController = (more: JsonMap = {}) =>
  openWindow((home) => {
    otto(home);
    for (const [path, value] of Object.entries(more)) home.set(cottage, path, value);
    return cottage;
  });

test('the clock is set in local time as if it were UTC, and a stale copy does not undo it', async () => {
  const { newRequests, holder } = await openController();
  newRequests();
  const noon = { year: 2024, month: 3, day: 1, hour: 12, minute: 0, second: 0 };
  await step(() => bindClock(holder).set(secondsOf(noon)));
  await expect.poll(newRequests).toMatchObject([{ path: '/api/task/send_system_time', params: { time: 1709294400 } }]);
  await step(() => holder.reload());
  expect(texts('[id]').join()).toContain('12:00 01.03.2024');
});

test("a time and a time zone that are saved unchanged aren't sent", async () => {
  // Stops the controller's clock, however long the test takes.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const noon = secondsOf({ year: 2024, month: 3, day: 1, hour: 12, minute: 0, second: 0 });
  const model = { cloud_type: null, 'info.type.type': 14726 };
  const { home, newRequests, holder } = await openController({ ...model, 'info.info_time': noon + 20 });
  const commands = () => newRequests().flatMap(({ path, params: { time } }) => (path.includes('/task/') ? [time] : []));
  await press('controller.time');
  home.set(cottage, 'info.info_time', noon + 110);
  await step(() => holder.reload());
  await press('picker.save');
  await press('controller.timeZone');
  await press('picker.save');
  expect(commands()).toEqual([]);

  await press('controller.time');
  const minute = document.querySelector('[data-testid="picker.minute"]')!;
  await step(() => minute.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true })));
  await press('picker.save');
  await expect.poll(commands).toEqual([noon + 120]);
});

test("if a controller hasn't told its time, the phone's own time is offered", async () => {
  vi.stubEnv('TZ', 'Europe/Moscow');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2024, 2, 1, 9) });
  onTestFinished(() => void vi.useRealTimers().unstubAllEnvs());
  const { newRequests } = await openController({ 'info.info_time': null });
  newRequests();
  await press('controller.time');
  await press('picker.save');
  await expect.poll(newRequests).toMatchObject([{ params: { time: Date.UTC(2024, 2, 1, 12) / 1000 } }]);
});

test('an alert counts as on if the cloud writes it as the number 1', async () => {
  await openController({ alert_to_mail: 1 });
  await press('controller.alerts');
  expect(isOn('alerts.mail')).toBe(true);
});

test('a refused change of a switch is taken back, with one notice', async () => {
  const { cloud, noticeTitles } = await openController();
  expect(isOn('controller.ext')).toBe(false);
  cloud.fail('task/send_parameters_to_3x_system', refusal);
  await press('controller.ext');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(isOn('controller.ext')).toBe(false);
});

test.each([
  { cfg_lk: 3, links: ['link.gsm', 'link.wifi'] },
  { cfg_lk: 4, links: ['link.wifi', 'link.gsm'] },
])('cloud mode $cfg_lk decides which link stands first', async ({ cfg_lk, links }) => {
  await openController({ 'config.cfg_lk': cfg_lk });
  const rows = [...document.querySelectorAll<HTMLElement>('[data-testid^="link."]')];
  expect(rows.map((row) => row.dataset.testid)).toEqual(links);
});

test.each([
  { kind: 14720, modes: [0, 1], isLater: false, row: '3.2', offline: '3.2' },
  { kind: 14721, modes: [0, 1], isLater: false, row: '3.2', offline: '3.2' },
  { kind: 14722, modes: [0, 1, 2, 3, 4], isLater: false, row: '3.2', offline: '3.2' },
  { kind: 14723, modes: [0, 1, 2, 3, 4], isLater: true, row: '3.3', offline: '3.3' },
  { kind: 14725, modes: [0, 1, 2, 3, 4], isLater: true, row: '3.3', offline: '3.3' },
  { kind: 14726, modes: [0, 1, 2, 3, 4], isLater: true, row: '3.2', offline: '3.3' },
  { kind: 14727, modes: [0, 1, 2, 3, 4], isLater: true, row: '3.2', offline: '3.3' },
])('a controller of kind $kind offers only what it supports', async ({ kind, modes, isLater, row, offline }) => {
  const away = { 'config.cfg_lk': 1, system_connection: [] };
  const { holder } = await openController({ cloud_type: null, 'info.type.type': kind, ...away });
  const has = (id: string) => document.querySelector(`[data-testid="${id}"]`) !== null;
  expect(['controller.backups', 'controller.timeZone'].map(has)).toEqual([isLater, isLater]);
  // The note explains the switch.
  expect(document.body.textContent!.includes('serves an alarm button')).toBe(has('controller.alarmButton'));
  const system = systemOf(holder);
  const versions = [gsmRowHelp(system), offlineHelp(system)].map(
    (help) => /v\.(3\.\d)/.exec(String(help?.points))?.[1],
  );
  expect(versions).toEqual([row, offline]);
  await press('controller.priority');
  const offered = [...document.querySelectorAll<HTMLElement>('[data-testid^="cloudMode."]')];
  expect(offered.map(({ dataset }) => dataset.testid)).toEqual(modes.map((mode) => `cloudMode.${mode}`));
});

test('an offline controller gets no command, and its page says what to check', async () => {
  const { newRequests, noticeTitles } = await openController({ system_connection_status: 0 });
  newRequests();
  await press('controller.balance');
  expect([newRequests(), noticeTitles]).toEqual([[], ['This system has lost its connection to the cabinet.']]);
  const help = document.querySelector('[data-testid="controller.state"] button');
  expect(help?.getAttribute('aria-label')).toBe('Explain: No connection? Check:');
});

test('a new password is checked, and counts once the cloud has accepted it, even if its answer was lost', async () => {
  const { cloud, home, newRequests, holder, noticeTitles } = await openController();
  const save = async (old: string, wanted: string) => {
    await type(document.querySelector('input[data-testid="password.old"]')!, old);
    await type(document.querySelector('input[data-testid="password.new"]')!, wanted);
    await press('password.save');
  };
  await press('controller.password');
  newRequests();
  for (const [old, wanted, problem] of [
    ['0000', '12a4', 'The password must consist of 4 digits'],
    ['1111', '1234', 'Wrong old password'],
  ] as const) {
    await save(old, wanted);
    expect(texts('h2')).toContain(problem);
    await press('close');
  }
  expect(newRequests()).toEqual([]);

  cloud.fail('task/send_parameters_to_3x_system', refusal);
  await save('0000', '1234');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect([holder.valueAt('config.cfg_psw'), texts('h1')]).toEqual(['0000', ['Password']]);
  home.set(cottage, 'config.cfg_psw', '1234');
  await step(() => holder.reload());
  let respond = () => {};
  cloud.fail('task/send_parameters_to_3x_system', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await press('password.save');
  expect(document.querySelector('[inert] [data-testid="password.new"]')).not.toBeNull();
  respond();
  await expect.poll(() => texts('h1')).toEqual(['Cottage']);
  expect(holder.valueAt('config.cfg_psw')).toBe('1234');
});

test('the password of a Wi-Fi network stays typed until the cloud has accepted it', async () => {
  const { cloud, newRequests, noticeTitles } = await openController();
  await press('link.wifi');
  await press('wifi.network.1');
  const password = () => document.querySelector<HTMLInputElement>('input[data-testid="wifi.password"]');
  await type(password()!, 'long-to-type');
  cloud.fail('task/send_wifi_parameters_for_3x_system', { status: 502 });
  await press('wifi.connect');
  await expect.poll(() => noticeTitles).toHaveLength(1);
  expect(password()?.value).toBe('long-to-type');
  newRequests();
  let respond = () => {};
  cloud.fail('task/send_wifi_parameters_for_3x_system', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await press('wifi.connect');
  expect(password()?.closest('[inert]')).not.toBeNull();
  respond();
  await expect.poll(password).toBeNull();
  expect(newRequests()).toMatchObject([{ params: { cfg_wifi_ssid: 'Guest house', cfg_wifi_psw: 'long-to-type' } }]);
});

test('a typed balance request replaces that of an operator, and an unchanged one is not sent', async () => {
  const { newRequests } = await openController();
  const commands = () => newRequests().flatMap(({ path, params }) => (path.includes('/task/') ? [params] : []));
  await press('link.gsm');
  await press('gsm.balance');
  await press('balance.save');
  await press('gsm.balance');
  await type(document.querySelector('input[data-testid="balance.own"]')!, '*111#');
  await press('balance.save');
  await expect.poll(commands).toMatchObject([{ cfg_balussd: '*111#' }]);
});

test('the ticked backups are deleted, even if a newer one has appeared above them', async () => {
  const { cloud, newRequests, noticeTitles } = await openController();
  const backups = [{ backup_id: 2 }, { backup_id: 1 }];
  cloud.oldCabinet('GET v1/system_backups/backup', () => ({ backups: [...backups] }));
  await press('controller.backups');
  await expect.poll(() => texts('[data-testid="backups.1"]')).toHaveLength(1);
  await press('backups.1');
  await press('backups.2');
  backups.unshift({ backup_id: 3 });
  // The backup is made, but the response gets lost in a gateway.
  cloud.fail('POST v1/system_backups/backup', { status: 504 });
  await press('backups.create');
  await expect.poll(() => texts('[data-testid="backups.3"]')).toHaveLength(1);
  expect(noticeTitles).toEqual([expect.stringContaining('may be there already')]);
  newRequests();
  cloud.fail('DELETE v1/system_backups/backup', { late: 50 });
  await press('backups.delete');
  await press('backups.ok');
  // A tap would do nothing yet, but the user would count on the new backup.
  const dimmedRows = () => texts('[data-dimmed]');
  expect(dimmedRows()).toEqual(['Back up the settings', 'Restore settings from a file']);
  await expect.poll(dimmedRows).toEqual([]);
  const deletion = newRequests().find(({ method }) => method === 'DELETE');
  expect(deletion?.params).toMatchObject({ object_id: cottage, backup_ids: [1, 2] });
});

test('a backup can be made after the user has cancelled the choice of a file, even if the phone does not report that', async () => {
  const { app, cloud, newRequests } = await openController();
  cloud.oldCabinet('GET v1/system_backups/backup', () => ({ backups: [] }));
  vi.spyOn(app.platform, 'pickFile').mockReturnValue(new Promise(() => {}));
  await press('controller.backups');
  await expect.poll(() => texts('[data-testid="backups.upload"]')).toHaveLength(1);
  await press('backups.upload');
  newRequests();
  await press('backups.create');
  await expect.poll(() => newRequests().map(({ method }) => method)).toContain('POST');
});

test('a running backup is polled until it has ended, but only in the foreground', async () => {
  const { cloud, newRequests, lifecycle } = await openController();
  const kept: JsonMap = { backups: [], status: { status: 'backup_done' } };
  cloud.oldCabinet('GET v1/system_backups/backup', () => ({ ...kept }));
  cloud.oldCabinet('POST v1/system_backups/backup', () => {
    kept.status = { status: 'backup_in_progress' };
    return {};
  });
  await press('controller.backups');
  const status = () => texts('[data-testid="backups.status"]').join();
  await expect.poll(status).toContain('done');
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await press('backups.create');
  await expect.poll(status).toContain('progress');
  const show = (isActive: boolean) => step(() => runInAction(() => (lifecycle.isActive = isActive)));
  const wait = () => step(() => vi.advanceTimersByTime(9000));
  await show(false);
  newRequests();
  await wait();
  expect(newRequests()).toEqual([]);

  await show(true);
  Object.assign(kept, { backups: [{ backup_id: 7, comment: 'Spring' }], status: { status: 'backup_done' } });
  await wait();
  await expect.poll(status).toContain('done');
  await step(() => undefined);
  newRequests();
  await wait();
  // The controller's page below keeps polling for the controller.
  expect(newRequests().filter(({ path }) => path.includes('backups'))).toEqual([]);
  await press('backups.7');
  await press('backups.restore');
  expect(texts('[role=alertdialog] p, [role=dialog] p').join()).toContain('Spring');
});

test('a backup that another phone has deleted leaves the list once it could not be restored', async () => {
  const { cloud } = await openController();
  const backups = [{ backup_id: 7 }];
  cloud.oldCabinet('GET v1/system_backups/backup', () => ({ backups: [...backups] }));
  const listed = () => texts('[data-testid="backups.7"]').length;
  await press('controller.backups');
  await expect.poll(listed).toBe(1);
  await press('backups.7');
  await press('backups.restore');
  backups.pop();
  await press('backups.ok');
  await expect.poll(listed).toBe(0);
});

test('an update is sent once it is confirmed, and a refusal is shown as a failure', async () => {
  const { cloud, newRequests } = await openController();
  const update = async () => {
    await press('controller.update');
    newRequests();
    await press('firmware.update');
  };
  cloud.fail('v1/task/update_device', refusal);
  await update();
  await expect.poll(() => texts('h2').at(-1)).toBe('Not sent');
  expect(texts('[role=status] p')).toContain('You may only view this equipment (5000010034)');
  await press('firmware.close');
  await update();
  await expect.poll(() => texts('h2').at(-1)).toBe('Command sent');
  expect(newRequests()).toMatchObject([{ path: '/api/v1/task/update_device', params: { object_id: cottage } }]);
});
