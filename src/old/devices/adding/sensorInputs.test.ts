import { expect, test } from 'vitest';
import { inputChoices } from './sensorInputs';

test('each sensor type has its number in the cloud, and the name that its devices have', () => {
  expect(Object.fromEntries(inputChoices.map(({ name, type }) => [name, type]))).toEqual({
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
});
