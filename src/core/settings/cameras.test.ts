import { expect, test, vi } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { memorySecureStore } from '../../platform/secureStore';
import { SavedCameras } from './cameras';

const gate = { uid: 'c1', name: 'Gate', type: 'brand', password: 'p1', channelNames: new Map() };

test('cameras are replaced and removed by uid, their passwords lie apart', async () => {
  const preferences = memoryPreferences();
  const secureStore = memorySecureStore();
  const cameras = new SavedCameras(preferences, secureStore);
  await preferences.write('qelvo_cameras_v1', '[{"uid":5,"camera_name":"Odd","type":1}]');
  const odd = { name: 'Odd', type: 1 };
  await Promise.all([cameras.put(gate), cameras.put({ ...gate, uid: 'c2' })]);
  expect(await cameras.load()).toEqual([odd, gate, { ...gate, uid: 'c2' }]);
  expect(await preferences.readText('qelvo_cameras_v1')).not.toContain('p1');

  vi.spyOn(secureStore, 'read').mockRejectedValueOnce(new Error('Locked'));
  const unreadable = (await cameras.load())[1]!;
  expect(unreadable.password).toBeUndefined();
  await cameras.put({ ...unreadable, uid: 'c1', name: 'Front gate' });
  await cameras.remove('c2');
  expect(await cameras.load()).toEqual([odd, { ...gate, name: 'Front gate' }]);
  expect(await secureStore.read('camera_pass_c2')).toBeUndefined();
});
