import { expect, onTestFinished, test } from 'vitest';
import { openTestObject } from '../../core/catalog/binding/testObject';
import { BoilerChooser } from './boilerChooser';

const brand = (code: number, name: string, ...models: [code: number, name: string][]) => ({
  code,
  name,
  models: Object.fromEntries(models.map(([key, model]) => [key, { code: key, name: model, func: key + 10 }])),
});

const universal = 0x1024013;
const plain = 0x1024001;
const reference = {
  protocols: {
    1: { id: 1, name: 'OpenTherm', code: universal, brands: { 1: brand(1, 'Baxi', [1, 'Eco'], [2, 'Luna']) } },
    2: {
      id: 2,
      name: 'eBUS',
      code: 0x1024014,
      brands: { 7: brand(7, 'BAXI ', [5, 'luna']), 8: brand(8, 'Protherm', [9, 'Gepard']) },
    },
  },
  bindings: [
    { protocol_id: 1, device_type: universal },
    { protocol_id: 2, device_type: plain },
  ],
};

async function choose(type: number, boiler = { brand: 1, model: 1 }) {
  const home = openTestObject({}, { type, dashboard: { boiler } });
  const chooser = new BoilerChooser(home.object, 35, async () => reference);
  await chooser.reference.load();
  return { ...home, chooser };
}

test('a universal adapter offers each boiler once and keeps its protocol if possible', async () => {
  const { chooser, sent } = await choose(universal);
  expect(chooser.shownChoice).toEqual({ brand: 'baxi', model: 'eco', protocol: 1 });
  expect(chooser.brands.map(({ name }) => name)).toEqual(['Baxi', 'Protherm']);
  const luna = chooser.pickModel('luna')!;
  expect([chooser.protocols.length, chooser.needsOtherProtocol(luna)]).toEqual([2, false]);
  await chooser.save(luna);
  expect(sent).toEqual([{ id: 5, command: 47, data: { brand: 1, model: 2, func: 12, type: universal } }]);
  expect(chooser.isBusy).toBe(true);
  expect(chooser.needsOtherProtocol(chooser.pickProtocol(2)!)).toBe(true);
});

test('a new brand sends nothing until a model is chosen, and a refusal restores the old boiler', async () => {
  const { chooser, sent, finish } = await choose(plain, { brand: 7, model: 5 });
  chooser.open();
  onTestFinished(() => chooser.close());
  chooser.pickBrand('protherm');
  expect(chooser.shownChoice).toMatchObject({ brand: 'protherm' });
  await chooser.save(chooser.pickModel('gepard')!);
  expect(sent).toEqual([{ id: 5, command: 35, data: { brand: 8, model: 9, func: 19 } }]);
  expect(chooser.shownChoice.model).toBe('gepard');
  finish(1, { code: 0x20004 });
  expect(chooser.shownChoice.model).toBe('luna');
  // The earlier refusal doesn't undo the next choice.
  chooser.pickBrand('protherm');
  expect(chooser.shownChoice.brand).toBe('protherm');
});

test('the current boiler is not sent again, and an update of the adapter replaces the choice', async () => {
  const { chooser, sent, object } = await choose(universal);
  chooser.pickBrand('baxi');
  expect(chooser.shownChoice.model).toBe('eco');
  await chooser.save(chooser.pickModel('eco')!);
  expect(sent).toEqual([]);
  chooser.pickBrand('protherm');
  object.applySnapshot({ dashboard: { boiler: { brand: 1, model: 2 } } });
  // The list of the other brand's models may still be open.
  expect(chooser.pickModel('gepard')).toBeUndefined();
  expect(chooser.shownChoice).toEqual({ brand: 'baxi', model: 'luna', protocol: 1 });
});
