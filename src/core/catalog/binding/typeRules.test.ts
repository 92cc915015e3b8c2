import { expect, test } from 'vitest';
import { makeStore } from '../../objects/testStore';
import { openTestObject, withSettings } from './testObject';
import { typeRules } from './typeRules';

test('an open object of a v4 server is loaded with all sections that its settings read', async () => {
  const type = 0x1018001;
  const visibleWhen = { path: 'weather.isOn', equals: true };
  openTestObject(withSettings({ id: 'curve', kind: 'readout', path: 'otc.number', caption: 'one', visibleWhen }));
  const parts = { otc: { number: 5 }, weather: { isOn: true }, other: 1 };
  const { listed, store } = makeStore('v4', [{ id: 7001, type, settings: {}, ...parts }], typeRules);
  const object = listed(7001);
  for (const name of Object.keys(parts)) delete object.ownJson[name];
  store.openObject(object);
  const paths = ['otc.number', 'weather.isOn', 'other'];
  await expect.poll(() => paths.map((path) => object.valueAt(path))).toEqual([5, true, undefined]);
});
