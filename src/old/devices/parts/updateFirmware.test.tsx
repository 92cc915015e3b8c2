import { expect, test } from 'vitest';
import { ConnectionFailure } from '../../../core/api/errors';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { Notices } from '../../../core/notices';
import { drawNavigator, press, step } from '../../../ui/navigation/testStage';
import { updateFirmware } from './updateFirmware';

test('an update that the cloud has not taken is told also to whoever has closed its sheet', async () => {
  let fail = (_error: Error) => {};
  const legacyRequest = () => new Promise((_, failed) => (fail = failed));
  const notices = new Notices();
  const navigator = await drawNavigator({ notices, oldCabinet: { legacyRequest } });
  await step(() => void updateFirmware(navigator, { id: 1, json: {} } as ObjectRecord));
  await press('firmware.update');
  await press('firmware.cancel');
  await step(() => fail(new ConnectionFailure('lost')));
  expect(notices.current?.tone).toBe('error');
});
