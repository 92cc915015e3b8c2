import { expect, test } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { simCards } from './links';

test('the shop of SIM cards is told that the app has sent the visitor', () => {
  expect(simCards).toBe(`${buildSettings.site}/sim-cards?rs=app_simcards`);
});
