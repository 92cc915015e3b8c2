import { expect, test } from 'vitest';
import texts from '../../../../assets/translations/source/core.model.old.json';
import { setTexts } from '../../texts/translate';
import { parseObjectRecord } from './records/parse';
import { uptimeText } from './uptime';

test.each([
  [59, '0ч 0м 59с'],
  [7199, '1ч 59м 59с'],
  [360_061, '100ч 1м 1с'],
  [null, '--'],
])('a device that has run for %s seconds says "%s"', (uptime, text) => {
  setTexts('ru', { 'device.uptime': texts['device.uptime'].ru });
  expect(uptimeText(parseObjectRecord({ state: { uptime } }))).toBe(text);
});
