import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { mergeBoilers, parseBoilerReference, protocolOf, protocolsFor } from './boilerReference';

const brand = (name: string, ...models: string[]) => ({
  code: 1,
  name,
  models: Object.fromEntries(models.map((model, index) => [index + 1, { name: model, func: 5 }])),
});
const answer: JsonMap = {
  protocols: {
    b: { id: 22, name: 'Bus', code: 0x1024016, brands: { 1: brand(' Warm   Home', 'One') } },
    a: { id: 21, name: 'Relay', brands: { 7: brand('warm home ', 'ONE', 'Two') } },
  },
  bindings: [{ device_type: 0x1024001, protocol_id: 21 }],
};

test('finds the protocols of an adapter', () => {
  const reference = parseBoilerReference(answer);
  const ids = (type: number, base?: number) => protocolsFor(reference, type, base).map(({ id }) => id);
  expect([ids(0x1024015), ids(0x1024001), ids(0x102400c, 0x1024001), ids(0x102400c)]).toEqual([[22], [21], [21], []]);
  expect(protocolOf(reference, 0x102400c, 0x1024001)?.name).toBe('Relay');
});

test('merges boilers that several protocols list', () => {
  const [only, ...others] = mergeBoilers(parseBoilerReference(answer).protocols);
  expect(others).toEqual([]);
  expect(only!.name).toBe(' Warm   Home');
  expect(only!.members.map(({ name, members }) => [name, members.map(({ protocol }) => protocol.id)])).toEqual([
    ['One', [22, 21]],
    ['Two', [21]],
  ]);
});

test('reads the older form, and refuses a model without its function', () => {
  const older = parseBoilerReference({ adapters: { 5: { brands: {} }, abc: { brands: {} } } });
  expect([older.protocols.map(({ id }) => id), older.bindings.get(5)]).toEqual([[5], 5]);
  const broken = { adapters: { 5: { brands: { 1: { models: { 1: { name: 'x' } } } } } } };
  expect(() => parseBoilerReference(broken)).toThrow('Boiler reference without a number at "func"');
});
