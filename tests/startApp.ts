import { mkdtempSync, rmSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import type { Cloud } from '../cloud/cloud';
import { createCloud } from '../cloud/createCloud';
import { serve } from '../cloud/serve';
import { findChromium } from '../scripts/chromium.mjs';

const phone: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
  locale: 'en',
};

/**
 * Starts the built app with a stand-in cloud of its own, and a browser.
 * @param name a folder of "tests", whose page then replaces the app
 * @param fixtures the files of "cloud/fixtures" that fill the homes
 */
export async function startApp(name?: string, fixtures: readonly string[] = []) {
  const cloud = createCloud(fixtures);
  // The app is built once for a whole test run.
  const builtApp = name ? undefined : process.env.APP_FOLDER;
  const folder = builtApp || mkdtempSync(`${tmpdir()}/qelvo-page-`);
  if (!builtApp) {
    const root = name && `tests/${name}`;
    await build({ configFile: 'vite.config.ts', root, logLevel: 'error', build: { outDir: folder } });
  }
  let server = await serve({ cloud, folder, port: 0 });
  const { port } = server.address() as AddressInfo;
  const address = `http://localhost:${port}`;
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--disable-quic', '--no-first-run', '--disable-background-networking', '--disable-component-update'],
  });

  /** Opens a page on a new phone, with nothing stored. */
  async function newPhone(path = '/', options: BrowserContextOptions = {}): Promise<Page> {
    const context = await browser.newContext({ ...phone, ...options });
    const page = await context.newPage();
    page.setDefaultTimeout(15_000);
    page.on('pageerror', (error) => console.error(error));
    await page.goto(address + path);
    return page;
  }

  /** Signs in by the form, up to the home. */
  async function signIn(page: Page, email = 'ann@home.test', password = 'warm-house-1'): Promise<void> {
    await page.getByTestId('login.email').fill(email);
    await page.getByTestId('login.password').fill(password);
    await page.getByTestId('login.submit').click();
    await page.getByTestId('passcode.setup_later').click();
    await page.getByTestId('tabs').waitFor();
  }

  async function stop(): Promise<void> {
    server.closeAllConnections();
    await new Promise((resolve) => server.close(resolve));
  }

  /** Replaces the cloud by a new one, which knows only the sessions of the old one. */
  async function restart(): Promise<Cloud> {
    await stop();
    const newCloud = createCloud(fixtures);
    for (const { account, cabinet, token } of cloud.sessions.values()) newCloud.signIn(account.email, cabinet, token);
    server = await serve({ cloud: newCloud, folder, port });
    return newCloud;
  }

  async function close(): Promise<void> {
    await browser.close();
    await stop();
    if (!builtApp) rmSync(folder, { recursive: true });
  }

  return { cloud, address, browser, newPhone, signIn, restart, close };
}

/** The test id of an object's line in a list, or of a part of the line. */
export function lineOf(id: number, part?: 'icon' | 'check' | 'expand'): RegExp {
  return new RegExp(`^object\\.\\d+\\.${id}\\.` + (part ? `.*\\.${part}$` : '(?!.*\\.(icon|check|expand)$)'));
}
