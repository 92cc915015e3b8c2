import { expect, test } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { simCards } from './links';

test('the link to the SIM card shop names the app as its source', () => {
  expect(simCards).toBe(`${buildSettings.site}/sim-cards?rs=app_simcards`);
});
