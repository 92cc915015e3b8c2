import { afterEach, expect, test, vi } from 'vitest';
import { openInBrowser } from './outside';

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['https://home.test/help', 'window'],
  [' https://home.test/help', 'window'],
  ['tel:+70000000000', 'program'],
  ['mailto:help@home.test', 'program'],
  ['javascript:alert(1)', 'nowhere'],
  [' JavaScript:alert(1)', 'nowhere'],
  ['java\nscript:alert(1)', 'nowhere'],
  ['data:text/html,<script>alert(1)</script>', 'nowhere'],
  ['file:///etc/hosts', 'nowhere'],
  ['home.test', 'nowhere'],
])('the place of %j is %s', async (link, place) => {
  const opened: string[] = [];
  vi.stubGlobal('window', { open: () => opened.push('window') && {} });
  vi.stubGlobal('location', { assign: () => opened.push('program') });
  expect([await openInBrowser(link), opened]).toEqual(place === 'nowhere' ? [false, []] : [true, [place]]);
});
