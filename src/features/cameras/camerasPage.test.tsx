import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { buildSettings } from '../../platform/buildSettings';
import type { PhoneCameras } from '../../platform/cameras';
import { press, step, type } from '../../ui/navigation/testStage';
import CamerasPage from './CamerasPage';

test.each([
  ['says so if there are no cameras', async () => [], 'No cameras yet'],
  ['tells only why the cameras couldn’t be loaded', () => Promise.reject(new Error('gone')), 'gone'],
])('the page %s', async (_, list: PhoneCameras['list'], expected) => {
  const cameras = { signIn: async () => {}, list, show: async () => {} };
  const { navigator } = await openHome(undefined, { cameras });
  await step(() => void navigator.push(CamerasPage, {}));
  await expect.poll(() => document.body.textContent).toContain(expected);
  expect(document.body.textContent.includes('No cameras yet')).toBe(expected !== 'gone');
});

test('a camera that an administrator adds in a user’s account doesn’t stay on the phone after the visit', async () => {
  const cameras = { signIn: async () => {}, list: async () => [], show: async () => {} };
  const { app, navigator } = await openHome(undefined, { cameras });
  const { admin, platform, session } = app;
  runInAction(() => (admin.token = 'token'));
  await step(() => void navigator.push(CamerasPage, {}));
  await press('cameras.add');
  const fieldOf = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="camera.${id}"]`);
  await expect.poll(() => fieldOf('uid')).toBeTruthy();
  for (const id of ['name', 'uid', 'password']) await type(fieldOf(id)!, `porch ${id}`);
  await press('camera.save');
  const stored = () => platform.preferences.readText('qelvo_cameras_v1');
  await expect.poll(stored).toContain('porch uid');
  await session.openConsole(buildSettings.newCabinet.production);
  await expect.poll(stored).toBe('[]');
});
