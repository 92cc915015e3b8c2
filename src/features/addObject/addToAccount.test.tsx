/*
 * Runs addToAccount through the drawn dialog: `begin` opens it over mocked services, the tests
 * press buttons by their test ids, and the checks read the page's texts and what went out. A
 * device shows up in `sent`, which records the commands of the test object, and a controller in
 * the calls of `v3Call`. `result` receives the outcome when the promise resolves, so an empty list
 * of its calls means that the dialog is still waiting for the user.
 */
import { expect, test, vi } from 'vitest';
import { Access } from '../../core/api/access';
import { ServerFailure, TimeoutFailure } from '../../core/api/errors';
import type { App } from '../../core/app';
import { openTestObject } from '../../core/catalog/binding/testObject';
import type { Hub } from '../../core/hub';
import { feedsOf } from '../../core/lists/testLists';
import { CloudObject } from '../../core/objects/cloudObject';
import { setTexts } from '../../core/texts/translate';
import { drawNavigator, press, step, texts, type } from '../../ui/navigation/testStage';
import { addToAccount } from './addToAccount';

// Keys without a text here come out as the key itself, which is why the checks below expect
// strings such as 'failure.doubt'.
setTexts('en', { 'error.5005': 'Number in use' });
vi.spyOn(console, 'debug').mockImplementation(() => {});

/** Adds to an account with `count` controllers, which support every way to add a device. */
async function begin(count = 1) {
  const input = { id: 'd1', kind: 'toggle', path: 'settings.d1', caption: 'one' };
  const config = { service: [{ id: 'add-device' }], settings: [{ id: 'ports-d1-d5', groups: [[input]] }] };
  const { object: system, notices, sent, finish } = openTestObject(config, { type: 0x1001006, name: 'House' });
  const more = new CloudObject({ id: 6, type: 0x1001006, name: 'Garage' });
  // With a count of 1 the dialog takes the test object without asking. With 2 it must show the
  // picker, and 'Garage' is the other choice.
  const items = [system, more].slice(0, count);
  const objects = {
    // Hands back the very instance in `items`, so what a test later changes on `system` also holds
    // for the object returned here.
    copyObject: ({ id }: CloudObject) => items.find((item) => item.id === id),
    openObject: vi.fn(),
    closeObject: vi.fn(),
  };
  const reloadOpened = vi.fn();
  const v3Call = vi.fn(async () => ({}));
  const platform = { scanCode: vi.fn(async () => '') };
  const access = new Access();
  // The cast hides that just these members exist. If addToAccount starts to use another service,
  // it has to be added here.
  const app = { notices, newCabinet: { v3Call }, access, platform, theme: { isDark: false } } as unknown as App;
  const hub = { lists: { feeds: feedsOf(items), reloadOpened }, objects } as unknown as Hub;
  const navigator = await drawNavigator(app, undefined, hub);
  const result = vi.fn();
  // The promise isn't awaited, because it resolves only when the user finishes or leaves the
  // dialog; waiting for it would block `begin`.
  await step(() => void addToAccount({ app, hub, navigator }).then(result));
  return { system, sent, finish, notices, objects, reloadOpened, v3Call, platform, result };
}
const title = () => texts('h2').at(-1);
const field = () => document.querySelector<HTMLInputElement>('input[data-testid="add.serial"]')!;

test('the only controller of an account is taken without asking, and searches for a meter', async () => {
  const { system, sent, result, objects, reloadOpened } = await begin();
  await press('add.kind.sensor');
  // The sensor button first awaits the list of controllers, so the next title appears some time
  // after the press.
  await expect.poll(title).toBe('Addition method');
  // Only the first call fails; the spy then falls back to the real method. So two presses leave
  // one command in `sent`.
  vi.spyOn(system, 'sendObjectCommand').mockRejectedValueOnce(new TimeoutFailure(0));
  await press('add.method.meter');
  expect(texts('[role=alert]')).toEqual(['failure.doubt']);
  await press('add.method.meter');
  expect(sent).toEqual([{ id: 5, command: 17, data: { type: 0, address: 0, baudrate: 0 } }]);
  expect([title(), texts('p')[0]]).toEqual(['Command sent', 'Meter discovery requested']);
  // The controller stays open while the page about the sent command is shown, and is closed once
  // when the user leaves.
  expect(objects.closeObject).not.toHaveBeenCalled();
  await press('add.close');
  expect(result).toHaveBeenCalledWith(true);
  expect([objects.closeObject.mock.calls.length, reloadOpened.mock.calls.length]).toEqual([1, 1]);
});

test('the user chooses one of several controllers', async () => {
  await begin(2);
  await press('add.kind.sensor');
  await expect.poll(title).toBe('Select system');
  await press(texts('button').find((text) => text?.startsWith('Garage'))!);
  expect([title(), texts('p')[0]]).toEqual(['Addition method', 'Garage']);
});

test('setting up the inputs adds no device', async () => {
  const { sent, result, system } = await begin();
  system.areSettingsLoaded = true;
  await press('add.kind.sensor');
  await expect.poll(title).toBe('Addition method');
  await press('add.method.ports');
  await press('add.ready');
  expect([sent, result.mock.calls]).toEqual([[], [[false]]]);
});

test('a serial number is sent as printed on the label, and a refused one stays with the reason', async () => {
  const { system, sent, finish, result } = await begin();
  await press('add.kind.sensor');
  await expect.poll(title).toBe('Addition method');
  await press('add.method.serial');
  await type(field(), ' qr10 0099 7k2');
  // Without blanks the text has 11 characters, one fewer than the number on the label, so it can't
  // be submitted yet.
  expect(document.querySelector<HTMLButtonElement>('[data-testid="add.submit"]')!.disabled).toBe(true);
  await type(field(), ' qr10 0099 7k2m');
  // In this state the number is refused before a command goes out: `sent` stays empty, and the
  // field shows the number in capitals with hyphens.
  system.ownJson.state = { status: 19 };
  await press('add.submit');
  expect([sent, field().value, texts('[role=alert]')]).toEqual([[], 'QR10-0099-7K2M', ['app.systemSyncing']]);
  system.ownJson.state = { status: 7 };
  await press('add.submit');
  expect(sent).toEqual([{ id: 5, command: 19, data: { serial_number: 'QR10-0099-7K2M' } }]);
  expect([title(), texts('[role=alert]')]).toEqual(['Command sent', []]);
  // The answer arrives when the page already says that the command was sent. It turns the result
  // into false, whereas closing without an answer, as in the meter test, gives true.
  await step(() => finish(1, { code: 0x20006 }));
  expect(texts('[role=alert]')).toEqual(['service.add-device.refused']);
  await press('add.close');
  expect(result).toHaveBeenCalledWith(false);
});

test('a controller is added by the number on its label', async () => {
  const { v3Call, result, notices } = await begin();
  await press('add.kind.system');
  await type(field(), '861234567890123');
  // No earlier try was left unanswered, so this error reaches the user, with the text for 5005
  // instead of the server's message.
  v3Call.mockRejectedValueOnce(new ServerFailure({ error: 5005, message: 'Exists' }));
  await press('add.submit');
  expect([texts('[role=alert]'), result.mock.calls]).toEqual([['Number in use'], []]);
  await press('add.submit');
  expect(v3Call).toHaveBeenLastCalledWith('devices/add_system', 'POST', { serial_number: '861234567890123' });
  expect([notices.current?.title, result.mock.calls]).toEqual(['System added', [[true]]]);
});

test('a controller counts as added if only the answer to the first try was lost', async () => {
  const { v3Call, result, notices } = await begin();
  await press('add.kind.system');
  await type(field(), '861234567890123');
  // The timeout makes addToAccount remember the number. The 5005 that follows for the same number
  // then counts as success instead of being thrown.
  v3Call.mockRejectedValueOnce(new TimeoutFailure(0)).mockRejectedValueOnce(new ServerFailure({ error: 5005 }));
  await press('add.submit');
  expect([texts('[role=alert]').length, result.mock.calls]).toEqual([1, []]);
  await press('add.submit');
  expect([notices.current?.title, result.mock.calls]).toEqual(['System added', [[true]]]);
});

test('a scanned code without a number leaves the typed text', async () => {
  const { platform } = await begin();
  await press('add.kind.system');
  await type(field(), '8612');
  platform.scanCode.mockResolvedValueOnce('https://example.test/menu');
  await press('add.scan');
  expect([field().value, texts('[role=alert]')]).toEqual(['8612', ['Could not scan QR code']]);
  // The number is taken out of the surrounding text and replaces '8612'; the alert of the failed
  // scan goes away.
  platform.scanCode.mockResolvedValueOnce('SN 861234567890123');
  await press('add.scan');
  expect([field().value, texts('[role=alert]')]).toEqual(['861234567890123', []]);
});

test('a user who has left is told that the cloud has refused the controller', async () => {
  const { v3Call, result, notices } = await begin();
  await press('add.kind.system');
  await type(field(), '861234567890123');
  let refuse = (_failure: Error) => {};
  // Keeps the request pending until the test calls `refuse`, so that the user can leave before the
  // cloud answers.
  v3Call.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  await press('add.submit');
  await press('decision.cancel');
  expect([result.mock.calls, notices.current]).toEqual([[[false]], undefined]);
  // The dialog is gone by now, so the reason appears in a notice, which names the action as well.
  await step(() => refuse(new ServerFailure({ error: 5005 })));
  expect(notices.current).toMatchObject({ title: 'Add system: Number in use', tone: 'error' });
});
