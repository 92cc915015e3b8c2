import { expect, test, vi } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { memorySecureStore } from '../../platform/secureStore';
import { SavedCameras } from './cameras';

const gate = { uid: 'c1', name: 'Gate', type: 'brand', password: 'p1', channelNames: new Map() };

const ann = 'Ann@home.test';
const vera = 'vera@home.test';

function start() {
  const preferences = memoryPreferences();
  const secureStore = memorySecureStore();
  return { preferences, secureStore, cameras: new SavedCameras(preferences, secureStore) };
}

test('cameras are replaced and removed by uid, and their passwords are in the secure store', async () => {
  const { preferences, secureStore, cameras } = start();
  await Promise.all([cameras.put(ann, gate), cameras.put(ann, { ...gate, uid: 'c2' })]);
  expect(await cameras.load(ann)).toEqual([gate, { ...gate, uid: 'c2' }]);
  expect(await preferences.readText('qelvo_cameras_v1')).not.toContain('p1');

  vi.spyOn(secureStore, 'read').mockRejectedValueOnce(new Error('Locked'));
  const unreadable = (await cameras.load(ann))[0]!;
  expect(unreadable.password).toBeUndefined();
  const removal = vi.spyOn(secureStore, 'remove');
  await cameras.put(ann, { ...unreadable, uid: 'c1', name: 'Front gate' });
  await cameras.remove(ann, 'c2');
  expect(await cameras.load(ann)).toEqual([{ ...gate, name: 'Front gate' }]);
  expect(await secureStore.read(removal.mock.calls[0]![0])).toBeUndefined();
});

test('two accounts can have the same camera, each with its own name and password, even after a change of address', async () => {
  const { cameras } = start();
  const ofVera = { ...gate, name: 'Yard', password: 'p2' };
  await cameras.put(ann, gate);
  await cameras.put(vera, ofVera);
  await cameras.rename('ann@home.test', 'anna@home.test');
  await cameras.remove(ann, 'c1');
  expect([await cameras.load('anna@home.test'), await cameras.load(vera)]).toEqual([[gate], [ofVera]]);
});

test('a camera that the new address has too is kept once, as it was used last', async () => {
  const { secureStore, cameras } = start();
  await cameras.put(vera, { ...gate, name: 'Yard', password: 'p2' });
  await cameras.put(vera, { ...gate, uid: 'c2' });
  await cameras.put(ann, gate);
  const removal = vi.spyOn(secureStore, 'remove');
  await cameras.rename(ann, vera);
  expect(await cameras.load(vera)).toEqual([{ ...gate, uid: 'c2' }, gate]);
  expect(removal).toHaveBeenCalledOnce();
  await cameras.rename(vera, 'Vera@home.test');
  expect(await cameras.load(vera)).toHaveLength(2);
});

test('cameras of an older version go to the first own account that looks, with their passwords', async () => {
  const { preferences, secureStore, cameras } = start();
  const old = [
    { uid: 'c1', camera_name: 'Gate', type: 'brand' },
    { uid: 5, camera_name: 'Odd', type: 1 },
  ];
  await preferences.write('qelvo_cameras_v1', JSON.stringify(old));
  await secureStore.write('camera_pass_c1', 'p1');
  expect(await cameras.load('')).toEqual([]);
  expect(await cameras.load(vera, true)).toEqual([gate, { name: 'Odd', type: 1 }]);
  expect(await cameras.load(ann, true)).toEqual([]);
  await cameras.put(ann, { ...gate, password: 'p2' });
  expect((await cameras.load(vera))[0]?.password).toBe('p1');
});
