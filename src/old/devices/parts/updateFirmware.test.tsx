import { expect, test, vi } from 'vitest';
import { ConnectionFailure } from '../../../core/api/errors';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { Notices } from '../../../core/notices';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { drawNavigator, press, step } from '../../../ui/navigation/testStage';
import { updateFirmware } from './updateFirmware';

/** Opens the question whether to update a device, and confirms it. The cloud answers once the test says so. */
async function confirmUpdate() {
  let [accept, fail] = [() => {}, (_error: Error) => {}];
  const legacyRequest = vi.fn(() => new Promise<void>((resolve, reject) => ([accept, fail] = [resolve, reject])));
  const notices = new Notices();
  const navigator = await drawNavigator({ notices, oldCabinet: { legacyRequest } });
  await step(() => void updateFirmware(navigator, { id: 1, json: {} } as ObjectRecord));
  await press('firmware.update');
  return { navigator, notices, legacyRequest, accept: () => accept(), fail: (error: Error) => fail(error) };
}

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test.each<[string, leave: (navigator: AppNavigator) => Promise<void>, back?: () => Promise<void>]>([
  ['after its sheet was closed', () => press('firmware.cancel')],
  ['under another page, and can be retried', (one) => step(() => void one.push(Event, {})), () => press('Seen')],
])("an update that the cloud hasn't accepted is reported %s", async (_name, leave, back) => {
  const { navigator, notices, legacyRequest, fail } = await confirmUpdate();
  await leave(navigator);
  await step(() => fail(new ConnectionFailure('lost')));
  expect(notices.current?.tone).toBe('error');
  if (!back) return;
  await back();
  await press('firmware.update');
  expect(legacyRequest).toHaveBeenCalledTimes(2);
});

test('a user who cancels an update that is already being sent is told that the cloud has accepted it', async () => {
  const { notices, accept } = await confirmUpdate();
  await press('firmware.cancel');
  await step(accept);
  expect(notices.current).toMatchObject({ title: 'Firmware update command sended', tone: 'success' });
});
