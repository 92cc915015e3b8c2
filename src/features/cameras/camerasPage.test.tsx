import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import type { PhoneCameras } from '../../platform/cameras';
import { step } from '../../ui/navigation/testStage';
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
