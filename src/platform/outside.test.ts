// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { openInBrowser } from './outside';
import { phonePlatform } from './phonePlatform';

const shell = vi.hoisted(() => ({ opened: [] as string[] }));
vi.mock('@capacitor/app-launcher', () => ({
  AppLauncher: {
    canOpenUrl: async () => ({ value: true }),
    openUrl: async ({ url }: { url: string }) => ({ completed: shell.opened.push(url) > 0 }),
  },
}));
vi.mock('@capacitor/text-zoom', () => ({ TextZoom: { set() {}, getPreferred: async () => ({ value: 1 }) } }));

const phone = phonePlatform();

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
])('%j opens in: %s', async (link, place) => {
  const isOutside = place !== 'nowhere';
  shell.opened.length = 0;
  expect([await phone.canOpen(link), await phone.openOutside(link)]).toEqual([isOutside, isOutside]);
  expect(shell.opened).toEqual(isOutside ? [link] : []);

  const opened: string[] = [];
  vi.stubGlobal('window', { open: () => opened.push('window') && {} });
  vi.stubGlobal('location', { assign: () => opened.push('program') });
  expect([await openInBrowser(link), opened]).toEqual(isOutside ? [true, [place]] : [false, []]);
});
