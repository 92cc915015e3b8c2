import { expect, test } from 'vitest';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { canReset, modesOf } from './modes';

const [byModel, byBrand] = [0x33, 0x70];

/** An adapter whose boiler has a name both in the older list of models and in the newer list of brands. */
const adapter = (controller: number, kind: number, brand: string, flag = 1) =>
  parseObjectRecord({
    cloud_type: kind,
    system_info_dev: controller,
    allowed_boiler_models: { 1: `${brand} One` },
    allowed_boiler_models_front: { 3: { name: brand, models: { 1: { name: 'One', flag } } } },
    config: { boiler_model: 1, boiler_brand: 3, boiler_model_front: 1 },
  });

test.each([
  ['OpenTherm', 1, 'Norte', true],
  ['OpenTherm with a bypass', 3, 'Norte', true],
  ['eBus', 2, 'Norte', false],
  ['eBus', 2, 'ARISTON', true],
  ['eBus with a bypass', 4, 'Norte', false],
  ['eBus with a bypass', 4, 'Ariston', true],
  ['BSB', 32, 'Ariston', false],
])('on %s (kind %i) the errors of a boiler by %s can be reset: %s', (_, kind, brand, isOffered) => {
  expect([byModel, byBrand].map((controller) => canReset(adapter(controller, kind, brand)))).toEqual([
    isOffered,
    isOffered,
  ]);
});

test.each([
  [1, []],
  [3, [0, 1]],
  [5, [0, 2]],
  [6, [1, 2]],
  [7, [0, 1, 2]],
])('a model with the flag %i offers the modes %j', (flag, modes) => {
  expect(modesOf(adapter(byBrand, 3, 'Norte', flag))).toEqual(modes);
});
