// @vitest-environment happy-dom
import { autorun, runInAction } from 'mobx';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { CameraRefusal } from './cameraRefusal';
import { phonePlatform } from './phonePlatform';
import type { Platform } from './platform';
import type { PushMessage } from './pushes';

/** Mocks of the shell's plug-ins: the recorded calls, and the answers to give. */
const shell = vi.hoisted(() => {
  const answers: Record<string, unknown> = {};
  const calls: [name: string, ...given: unknown[]][] = [];
  const listeners: Record<string, (event: unknown) => void> = {};
  const run = async (name: string, given: unknown[]) => {
    if (name.endsWith('addListener')) listeners[String(given[0])] = given[1] as () => void;
    calls.push([name, ...given]);
    if (answers[name] instanceof Error) throw answers[name];
    return answers[name] ?? {};
  };
  const plugin = (name: string) =>
    new Proxy(
      {},
      {
        get:
          (_, method) =>
          (...given: unknown[]) =>
            run(`${name}.${String(method)}`, given),
      },
    );
  return { answers, calls, listeners, plugin };
});
vi.mock('@capacitor/core', async (importActual) => ({
  ...(await importActual<object>()),
  registerPlugin: (name: string) => shell.plugin(name),
  SystemBars: shell.plugin('Bars'),
}));
vi.mock('@capacitor/app', () => ({ App: shell.plugin('App') }));
vi.mock('@capacitor/app-launcher', () => ({ AppLauncher: shell.plugin('AppLauncher') }));
vi.mock('@capacitor/share', () => ({ Share: shell.plugin('Share') }));
vi.mock('@capacitor/text-zoom', () => ({ TextZoom: shell.plugin('TextZoom') }));
vi.mock('@capacitor/push-notifications', () => ({ PushNotifications: shell.plugin('Pushes') }));
vi.mock('@capacitor/local-notifications', () => ({ LocalNotifications: shell.plugin('Local') }));
vi.mock('@onesignal/capacitor-plugin', () => ({ default: shell.plugin('OneSignal') }));
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'CACHE', Data: 'DATA' },
  Encoding: { UTF8: 'utf8' },
  Filesystem: shell.plugin('Files'),
}));
vi.mock('@aparajita/capacitor-secure-storage', () => ({
  KeychainAccess: { afterFirstUnlockThisDeviceOnly: 3 },
  SecureStorage: shell.plugin('Secrets'),
}));

beforeEach(() => {
  for (const name of Object.keys(shell.answers)) delete shell.answers[name];
});

/** The call's result and plug-in calls, except the platform's own. */
async function callPhone(call: (phone: Platform) => unknown, answers: Record<string, unknown>) {
  Object.assign(shell.answers, answers);
  const phone = phonePlatform();
  shell.calls.length = 0;
  const result = await Promise.resolve(call(phone)).catch((error: Error) => `failed: ${error.message}`);
  return { given: shell.calls.filter(([name]) => !name.startsWith('TextZoom')), got: result };
}

const fault = (message: string, code: string) => Object.assign(new Error(message), { code });
const secret = (phone: Platform) => phone.secureStore.read('pin');
const link = 'https://home.test/';

test.each<[string, (phone: Platform) => unknown, answers: object, given: unknown[], got: unknown]>([
  ['a secret', secret, { 'Secrets.get': '4071' }, [['Secrets.get', 'pin', false, false]], '4071'],
  [
    'an absent secret',
    secret,
    { 'Secrets.get': null, 'Secrets.keys': ['token'] },
    [
      ['Secrets.get', 'pin', false, false],
      ['Secrets.keys', false],
    ],
    undefined,
  ],
  [
    'a secret that the phone refuses to read',
    secret,
    { 'Secrets.get': null, 'Secrets.keys': ['token', 'pin'] },
    [
      ['Secrets.get', 'pin', false, false],
      ['Secrets.keys', false],
    ],
    'failed: "pin" can\'t be read',
  ],
  [
    'a new secret, which stays on this phone',
    (phone) => phone.secureStore.write('pin', '4071'),
    {},
    [['Secrets.set', 'pin', '4071', false, false, 3]],
    {},
  ],
  [
    'a link',
    (phone) => phone.openOutside(link),
    { 'AppLauncher.openUrl': { completed: true } },
    [['AppLauncher.openUrl', { url: link }]],
    true,
  ],
  ['a link that runs code', (phone) => phone.openOutside('javascript:alert(1)'), {}, [], false],
  ['whether a link that runs code can be opened', (phone) => phone.canOpen('javascript:alert(1)'), {}, [], false],
  [
    'a light status bar above a dark page',
    (phone) => phone.matchStatusBar!(true),
    {},
    [['Bars.setStyle', { style: 'DARK' }]],
    undefined,
  ],
  [
    'an absent file',
    (phone) => phone.files.read('errors.txt'),
    { 'Files.stat': fault('No such file', 'OS-PLUG-FILE-0008') },
    [['Files.stat', { path: 'errors.txt', directory: 'DATA' }]],
    undefined,
  ],
  [
    'a file that can not be read',
    (phone) => phone.files.read('errors.txt'),
    { 'Files.stat': fault('No right', 'OS-PLUG-FILE-0007') },
    [['Files.stat', { path: 'errors.txt', directory: 'DATA' }]],
    'failed: No right',
  ],
  [
    'a file for others, whose name leads to other folders',
    (phone) => phone.saveFile(new File(['ab'], '../../a\\b.txt')),
    { 'Files.writeFile': { uri: 'file://a' } },
    [
      ['Files.writeFile', { path: '.._.._a_b.txt', directory: 'CACHE', data: 'YWI=' }],
      ['Share.share', { files: ['file://a'] }],
    ],
    '../../a\\b.txt',
  ],
  [
    'a file whose sharing the user cancels',
    (phone) => phone.saveFile(new File(['ab'], 'a.txt')),
    { 'Files.writeFile': { uri: 'file://a' }, 'Share.share': new Error('Share canceled') },
    [
      ['Files.writeFile', { path: 'a.txt', directory: 'CACHE', data: 'YWI=' }],
      ['Share.share', { files: ['file://a'] }],
    ],
    undefined,
  ],
  [
    'refused pushes',
    async (phone) => (await phone.pushes!())!.requestPermission(),
    { 'Pushes.requestPermissions': { receive: 'denied' } },
    [['Pushes.requestPermissions']],
    false,
  ],
  [
    'a push in the foreground, which needs no permission for exact alarms',
    async (phone) => (await phone.pushes!())!.show({ title: 'Frost', body: 'Hall', data: {} }),
    { 'Pushes.checkPermissions': { receive: 'granted' } },
    [
      ['Pushes.checkPermissions'],
      ['Local.schedule', { notifications: [expect.objectContaining({ title: 'Frost', isExactNotification: false })] }],
    ],
    undefined,
  ],
  [
    'a push in the foreground without permission for notifications',
    async (phone) => (await phone.pushes!())!.show({ title: 'Frost', body: 'Hall', data: {} }),
    { 'Pushes.checkPermissions': { receive: 'denied' } },
    [['Pushes.checkPermissions']],
    undefined,
  ],
])('%s', async (_, call, answers, pluginCalls, result) => {
  expect(await callPhone(call, answers as Record<string, unknown>)).toEqual({ given: pluginCalls, got: result });
});

test.each([
  ['Android 16', 'Linux; Android 10; K; wv', '144.0.0.0', 'DARK'],
  ['Android 15', 'Linux; Android 15; Pixel 8 Build/AP4A.250105.002; wv', '144.0.7559.59', 'DARK'],
  ['Android 15 with an old web view', 'Linux; Android 15; Pixel 8 Build/AP4A.250105.002; wv', '139.0.7258.94', 'LIGHT'],
  ['Android 14', 'Linux; Android 14; Pixel 8 Build/AP2A.240905.003; wv', '144.0.7559.59', 'LIGHT'],
  ['Android 8.1', 'Linux; Android 8.1.0; Nexus 5X Build/OPM7.181205.001; wv', '144.0.7559.59', 'LIGHT'],
])('the status bar of a light phone with %s above a dark page', async (_, system, version, style) => {
  const agent = `Mozilla/5.0 (${system}) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/${version} Mobile`;
  const spy = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent);
  onTestFinished(() => spy.mockRestore());
  const phone = phonePlatform();
  shell.calls.length = 0;
  onTestFinished(autorun(() => phone.matchStatusBar!(true)));
  // The phone switches to its dark colours.
  runInAction(() => Object.assign(phone.screen, { isDark: true }));
  const styles = shell.calls.flatMap(([name, given]) => (name === 'Bars.setStyle' ? [given] : []));
  expect([styles[0], styles.at(-1)]).toEqual([{ style }, { style: 'DARK' }]);
});

test.each([
  ['closes', 'hidden', ['App.minimizeApp', 'App.exitApp']],
  ['stays open for a user who is back at once', 'visible', ['App.minimizeApp']],
] as const)('an app that is closed has time to send the last changes, and then %s', (_, visibility, pluginCalls) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const phone = phonePlatform();
  shell.calls.length = 0;
  const appCalls = () => shell.calls.map(([name]) => name).filter((name) => name.startsWith('App.'));
  phone.exit();
  const spy = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility);
  onTestFinished(() => spy.mockRestore());
  document.dispatchEvent(new Event('visibilitychange'));
  expect(appCalls()).toEqual(['App.minimizeApp']);
  vi.advanceTimersByTime(5_000);
  expect(appCalls()).toEqual(pluginCalls);
});

test.each([
  ['is left', 'OS-PLUG-BARC-0006', ''],
  ['may not use the camera', 'OS-PLUG-BARC-0007', true],
  ['finds no camera', 'OS-PLUG-BARC-0004', false],
])('whether the user has refused the camera when the scanner %s', async (_, code, expected) => {
  shell.answers['CapacitorBarcodeScanner.scanBarcode'] = fault('No code', code);
  const scan = phonePlatform().scanCode({ cancel: '', flashOn: '', flashOff: '' });
  expect(await scan.catch((error) => error instanceof CameraRefusal)).toBe(expected);
});

test('a tapped push comes with the data that were sent, whether the phone has shown it or the app', async () => {
  const pushes = (await phonePlatform().pushes!())!;
  const tapped: PushMessage[] = [];
  pushes.onTap((push) => tapped.push(push));
  const data = { id: '7' };
  const received = {
    ...data,
    'google.ttl': 2419200,
    'gcm.message_id': '1',
    from: '123',
    collapse_key: 'home',
    aps: {},
  };
  const notification = { id: 'a', title: 'Leak', body: 'Bath', data: received };
  shell.listeners.pushNotificationActionPerformed!({ notification });
  const appPush = { tag: 'b', title: 'Frost', body: 'Hall', data };
  shell.listeners.localNotificationActionPerformed!({ notification: { id: 5, extra: appPush } });
  expect(tapped).toEqual([{ tag: 'a', title: 'Leak', body: 'Bath', data }, appPush]);
});
