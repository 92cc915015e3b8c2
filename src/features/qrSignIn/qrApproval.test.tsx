import { expect, test } from 'vitest';
import { makeDevice } from '../../../tests/device';
import type { App } from '../../core/app';
import { loadTexts } from '../../core/texts/translate';
import { CameraRefusal } from '../../platform/cameraRefusal';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import QrApprovalPage from './QrApprovalPage';
import { scanSignIn } from './scanSignIn';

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

test('in the old cabinet, the user is told whether the scanned code has signed in the other device', async () => {
  const { cloud, platform, start, signIn } = makeDevice({ scanCode: async () => 'qr-code-1' });
  await loadTexts('en', platform.readAsset);
  const app = await start();
  await signIn(app, { email: 'otto@home.test', password: 'warm-house-2' });
  const navigator = await drawNavigator(app);
  const scan = async () => {
    await step(() => void scanSignIn({ app, navigator }));
    await press('allow');
  };
  cloud.fail('v1/qr/accept', { error: 5000010110 });
  await scan();
  await expect.poll(() => app.notices.current?.title).toBe('The QR code is out of date (5000010110)');
  await scan();
  await expect.poll(() => app.notices.current?.title).toBe('Signed in');
});
