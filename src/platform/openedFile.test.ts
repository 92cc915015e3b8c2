// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { openFileInBrowser } from './openedFile';

test.each([
  ['application/pdf', 'shown'],
  ['text/html', 'saved'],
  ['image/svg+xml', 'saved'],
])('a file of type %s is %s', async (type, outcome) => {
  const outcomes: string[] = [];
  vi.spyOn(window, 'open').mockImplementation(() => (outcomes.push('shown'), window));
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => void outcomes.push('saved'));
  expect([await openFileInBrowser(new File(['x'], 'manual', { type })), outcomes]).toEqual([true, [outcome]]);
});
