import { expect, test } from 'vitest';
import { kinds } from '../../core/model/kinds';
import { sensorTypes } from './sensorInputs';

test('a sensor at an input has the number by which the cloud knows it, and keeps its name as a device', () => {
  expect(Object.fromEntries(sensorTypes.map(({ name, type }) => [name, type]))).toEqual({
    'Not configured': 0,
    'Universal sensor': 417,
    'Power supply sensor': 738,
    'Door sensor': 1441,
    'Level sensor': 1473,
    'Gas sensor': 1537,
    'Leak sensor': 1665,
    'Movement sensor': 1697,
    'Press sensor': 1761,
    'Smoke sensor': 1857,
  });
  const renamed = sensorTypes.filter(({ name, type }) => type && kinds.get(type)?.name !== name);
  expect(renamed).toEqual([]);
});
