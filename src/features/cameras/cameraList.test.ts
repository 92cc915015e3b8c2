import { expect, test } from 'vitest';
import { SavedCameras } from '../../core/settings/cameras';
import { memoryPreferences } from '../../platform/preferences';
import { memorySecureStore } from '../../platform/secureStore';
import { CameraList } from './cameraList';

const account = () => ({ login: 'ann@home.test', pushToken: 'p' });

test('own cameras come first, and have their online state from the maker’s service', async () => {
  const store = new SavedCameras(memoryPreferences(), memorySecureStore());
  await store.put('ann@home.test', { uid: 'a', name: 'My gate', type: 'zaridi', password: 'own' });
  const shownCameras: string[][] = [];
  const phone = {
    signIn: async () => {},
    list: async () => [
      { uid: 'b', camera_name: 'Yard', camera_pass: 'b1', online: 0 },
      { uid: 'a', camera_name: 'Gate', camera_pass: 'a1', online: 1 },
      { camera_name: 'Nobody' },
      { uid: 'c' },
    ],
    show: async (...camera: string[]) => {
      shownCameras.push(camera);
      if (camera[0] === 'b') throw new Error('offline');
    },
  };
  const list = new CameraList(store, phone, account);
  await list.load();
  expect(list.cameras.map(({ uid, name, isOwn, isOnline }) => [uid, name, isOwn, isOnline])).toEqual([
    ['a', 'My gate', true, true],
    ['b', 'Yard', false, false],
    ['c', 'c', false, undefined],
  ]);
  const answers = [];
  for (const camera of list.cameras) answers.push(await list.show(camera));
  expect(answers).toEqual([true, false, false]);
  expect(shownCameras).toEqual([
    ['a', 'own'],
    ['b', 'b1'],
  ]);
});

test('the cameras of the phone are listed even if the maker’s service is unavailable', async () => {
  const store = new SavedCameras(memoryPreferences(), memorySecureStore());
  await store.put('ann@home.test', { uid: 'a', name: 'Gate', type: 'zaridi', password: 'own' });
  const fail = () => Promise.reject(new Error('gone'));
  const list = new CameraList(store, { signIn: fail, list: fail, show: fail }, account);
  await list.load();
  expect([list.cameras.length, list.serviceCameras.state]).toEqual([1, 'failed']);
  expect(await new CameraList(store, undefined, account).show(list.cameras[0]!)).toBe(false);
});
