/*
 * Checks which control, state, width and text scale the gallery starts with for a given address
 * query, including the fallbacks.
 */
import { expect, test } from 'vitest';
import catalogFile from '../../../assets/schema/catalog.json?raw';
import { runCatalog } from '../../core/catalog/catalog';
import { parseCatalog } from '../../core/catalog/parseCatalog';
import { Gallery } from './gallery';

// The width abc isn't a number and gives 430, while 2000 and 1 are numbers and are limited to 800
// and 320.
test.each([
  ['', ['Select', 'ready', 430, 1]],
  ['control=Nothing&state=constructor&width=abc&scale=', ['Select', 'ready', 430, 1]],
  ['control=Swings&state=busy&width=2000&scale=1.5', ['Swings', 'busy', 800, 1.5]],
  ['control=PZA&state=locked&width=1', ['PZA', 'locked', 320, 1]],
  ['control=ServiceAction', ['ServiceAction', 'ready', 430, 1]],
])('the address "%s" opens the gallery at %j', (address, expected) => {
  // Has to come before the constructor, which reads the current catalog.
  runCatalog(parseCatalog(catalogFile));
  const store = { openObject() {}, closeObject() {} };
  const { selectedEntry, state, width, textScale } = new Gallery(store, new URLSearchParams(address));
  expect([selectedEntry.label, state, width, textScale]).toEqual(expected);
});
