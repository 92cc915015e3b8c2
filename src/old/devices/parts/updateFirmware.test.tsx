import { expect, test, vi } from 'vitest';
import { ConnectionFailure } from '../../../core/api/errors';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { Notices } from '../../../core/notices';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { drawNavigator, press, step } from '../../../ui/navigation/testStage';
import { updateFirmware } from './updateFirmware';

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

test.each<[string, leave: (navigator: AppNavigator) => Promise<void>, back?: () => Promise<void>]>([
  ['after its sheet was closed', () => press('firmware.cancel')],
  ['under another page, and can be retried', (one) => step(() => void one.push(Event, {})), () => press('Seen')],
])("an update that the cloud hasn't accepted is reported %s", async (_name, leave, back) => {
  let fail = (_error: Error) => {};
  const legacyRequest = vi.fn(() => new Promise((_, failed) => (fail = failed)));
  const notices = new Notices();
  const navigator = await drawNavigator({ notices, oldCabinet: { legacyRequest } });
  await step(() => void updateFirmware(navigator, { id: 1, json: {} } as ObjectRecord));
  await press('firmware.update');
  await leave(navigator);
  await step(() => fail(new ConnectionFailure('lost')));
  expect(notices.current?.tone).toBe('error');
  if (!back) return;
  await back();
  await press('firmware.update');
  expect(legacyRequest).toHaveBeenCalledTimes(2);
});
