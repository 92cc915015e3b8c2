import { expect, test } from 'vitest';
import { mainFirmwareDate } from './mainFirmwareDate';

test('parses the build date of the main firmware, or returns the current time', () => {
  const builtAt = (info_vermain: string) => mainFirmwareDate({ info: { info_vermain } }).getTime();
  expect(builtAt('Dec  2 2022')).toBe(new Date(2022, 11, 2).getTime());
  expect(builtAt('Dec 2022')).toBeGreaterThan(Date.now() - 10_000);
});
