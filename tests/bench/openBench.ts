import { type Browser, chromium, type Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';

const root = new URL('../..', import.meta.url).pathname;
const address = 'https://bench.test/';

export interface Bench {
  /** Shows a piece, such as "rows.Switches", on a page of a phone's size. */
  show(piece: string, look?: Record<string, string | number>): Promise<Page>;
  close(): Promise<void>;
}

/** Builds the bench in memory and hands it to the browser without a server. */
export async function openBench(): Promise<Bench> {
  const [result, browser] = await Promise.all([buildBench(), startBrowser()]);
  const files = new Map(result.output.map((file) => [file.fileName, file]));
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 });
  await context.route(`${address}**`, (route) => {
    const name = new URL(route.request().url()).pathname.slice(1);
    const file = files.get(name);
    if (!file) return route.fulfill({ status: 404 });
    const body = file.type === 'chunk' ? file.code : Buffer.from(file.source);
    return route.fulfill({ body, contentType: types[name.split('.').pop()!] });
  });
  return {
    async show(piece, look = {}) {
      const page = await context.newPage();
      page.on('pageerror', (error) => console.error(error));
      const query = new URLSearchParams({
        piece,
        ...Object.fromEntries(Object.entries(look).map(([k, v]) => [k, `${v}`])),
      });
      await page.goto(`${address}tests/bench/index.html?${query}`);
      await page.locator('[data-piece]').first().waitFor();
      await page.evaluate(() => document.fonts.ready);
      return page;
    },
    close: () => browser.close(),
  };
}

const types: Record<string, string> = {
  html: 'text/html',
  js: 'text/javascript',
  css: 'text/css',
  woff2: 'font/woff2',
  svg: 'image/svg+xml',
};

async function buildBench(): Promise<Rolldown.RolldownOutput> {
  // Built as for a test, long lists would draw all their rows.
  const result = await build({
    root,
    logLevel: 'error',
    build: {
      write: false,
      minify: false,
      manifest: false,
      rolldownOptions: { input: `${root}tests/bench/index.html` },
    },
  });
  return result as Rolldown.RolldownOutput;
}

function startBrowser(): Promise<Browser> {
  return chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium', args: ['--no-sandbox'] });
}
