import { expect, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import type { App } from '../../core/app';
import { loadTexts } from '../../core/texts/translate';
import { CameraRefusal } from '../../platform/cameraRefusal';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import { QrApproval } from './qrApproval';
import QrApprovalPage from './QrApprovalPage';

test('a user who has refused the camera is offered the settings of the app', async () => {
  const opened: string[] = [];
  const wifi = { openSettings: (page: string) => opened.push(page) };
  const scanCode = () => Promise.reject(new CameraRefusal());
  const app = { platform: { ...memoryPlatform(), wifi, scanCode } } as unknown as App;
  const navigator = await drawNavigator(app);
  await step(() => void navigator.push(QrApprovalPage, {}));
  await press('account.qr.scan');
  await press('scan.settings');
  expect([opened, texts('[role=status]')]).toEqual([['app'], ['Unable to open the scanner. Check camera permission.']]);
});

test('in the old cabinet, the user is told that a scanned code is out of date', async () => {
  const { cloud, platform, start, signIn } = makeDevice({ scanCode: async () => 'qr-1' });
  await loadTexts('en', platform.readAsset);
  const app = await start();
  await signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
  cloud.fail('v1/qr/accept', { error: 5000010110 });
  const approval = new QrApproval(
    app,
    async () => true,
    async () => {},
  );
  await approval.scan();
  expect(approval.error).toBe('The QR code is out of date (5000010110)');
});
