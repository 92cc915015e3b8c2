import { expect, test } from 'vitest';
import type { App } from '../../core/app';
import { CameraRefusal } from '../../platform/cameraRefusal';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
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
