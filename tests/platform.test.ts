import type { Page } from 'playwright-core';
import encodeQR from 'qr';
import { afterAll, describe, expect, test } from 'vitest';
import type { Platform } from '../src/platform/platform';
import { startApp } from './startApp';

// A global of the page, for the functions given to `evaluate`.
declare const platform: Platform;

const app = await startApp('platform');
afterAll(app.close);

test('secrets are encrypted with a key that can’t leave the browser, and are bound to their names', async () => {
  const page = await app.newPhone();
  const secrets = await page.evaluate(async () => {
    const { secureStore } = platform;
    await secureStore.write('user_token', 'token-1234');
    await secureStore.write('security_pass', '1234');

    const database = await new Promise<IDBDatabase>((done) => {
      const request = indexedDB.open('secure');
      request.onsuccess = () => done(request.result);
    });
    const run = <T>(store: string, work: (store: IDBObjectStore) => IDBRequest<T>) =>
      new Promise<T>((done) => {
        const request = work(database.transaction(store, 'readwrite').objectStore(store));
        request.onsuccess = () => done(request.result);
      });
    const entry = await run('texts', (store) => store.get('user_token'));
    const key: CryptoKey = await run('keys', (store) => store.get('key'));
    await run('texts', (store) => store.put(entry, 'copy'));
    return {
      stored: new TextDecoder('latin1').decode(entry.data),
      exported: await crypto.subtle.exportKey('raw', key).catch((error: Error) => error.name),
      copy: await secureStore.read('copy').catch((error: Error) => error.name),
      absent: (await secureStore.read('absent')) === undefined,
    };
  });
  expect(secrets.stored).not.toContain('token');
  expect(secrets).toMatchObject({ exported: 'InvalidAccessError', copy: 'OperationError', absent: true });

  await page.reload();
  expect(await page.evaluate(() => platform.secureStore.read('user_token'))).toBe('token-1234');
  await page.evaluate(() => platform.secureStore.remove('user_token'));
  expect(await page.evaluate(() => platform.secureStore.read('user_token'))).toBeUndefined();
});

describe('files', () => {
  test('keep what two windows append at the same time', async () => {
    const page = await app.newPhone();
    const other = await page.context().newPage();
    await other.goto(app.address);
    const append = (window: Page, letter: string) =>
      window.evaluate(async (text) => {
        await Promise.all(Array.from({ length: 20 }, () => platform.files.append('errors.txt', text)));
      }, letter);
    await Promise.all([append(page, 'a'), append(other, 'b')]);
    const text = await page.evaluate(async () => (await platform.files.read('errors.txt'))?.text());
    expect(text?.replaceAll('b', '')).toHaveLength(20);
    expect(text?.replaceAll('a', '')).toHaveLength(20);
  });

  test('are replaced and removed as a whole, and a file that was read outlives its change', async () => {
    const page = await app.newPhone();
    const texts = await page.evaluate(async () => {
      const { files } = platform;
      const read = async () => (await files.read('list.txt'))?.text();
      await files.replace('list.txt', 'a long text');
      const early = await files.read('list.txt');
      await files.replace('list.txt', new Blob(['short']));
      await files.append('list.txt', 'er');
      const texts = [await early?.text(), await read()];
      await files.remove('list.txt');
      await files.remove('list.txt');
      return [...texts, (await read()) ?? 'absent'];
    });
    expect(texts).toEqual(['a long text', 'shorter', 'absent']);
  });

  test('grow as fast when they are large', async () => {
    const page = await app.newPhone();
    const [small, big] = await page.evaluate(async () => {
      const { files } = platform;
      await files.replace('big.txt', 'x'.repeat(5_000_000));
      const times = { 'small.txt': [] as number[], 'big.txt': [] as number[] };
      for (let round = 0; round < 10; round++)
        for (const name of ['small.txt', 'big.txt'] as const) {
          const began = performance.now();
          await files.append(name, 'line\n');
          times[name].push(performance.now() - began);
        }
      return Object.values(times).map((list) => Math.min(...list));
    });
    expect(big).toBeLessThan(2 * small! + 0.5);
  });
});

test('"Back" reaches the app each time, also after a reload, and the history does not grow', async () => {
  // The double slash must not turn the first word into a host name.
  const page = await app.newPhone('//device/12?tab=graph');
  const listen = () =>
    page.evaluate(() => {
      Object.assign(window, { backs: 0, links: [] as string[] });
      const state = window as unknown as { backs: number; links: string[] };
      platform.links.listen((link) => state.links.push(link));
      platform.back.listen(() => state.backs++);
      return { first: platform.address.initialAddress, links: state.links };
    });
  expect(await listen()).toEqual({ first: '/device/12?tab=graph', links: [`${app.address}//device/12?tab=graph`] });
  const length = await page.evaluate(() => history.length);

  const goBack = async (times: number) => {
    await page.evaluate(() => history.back());
    await page.waitForFunction((count) => (window as unknown as { backs: number }).backs === count, times);
  };
  await page.evaluate(() => platform.address.show('/devices'));
  await goBack(1);
  await goBack(2);
  expect(page.url()).toBe(`${app.address}/devices`);

  await page.reload();
  expect(await listen()).toEqual({ first: '/devices', links: [] });
  await goBack(1);
  expect(page.url()).toBe(`${app.address}/devices`);
  expect(await page.evaluate(() => history.length)).toBe(length);
});

test('the camera reads a code, or gives nothing when the user leaves', async () => {
  const page = await app.newPhone();
  const scan = (code: boolean[][]) =>
    page.evaluate(async (rows) => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
      const context = canvas.getContext('2d')!;
      context.fillStyle = 'white';
      context.fillRect(0, 0, 640, 480);
      context.fillStyle = 'black';
      for (const [y, row] of rows.entries())
        for (const [x, isDark] of row.entries()) if (isDark) context.fillRect(180 + 8 * x, 100 + 8 * y, 8, 8);
      const camera = canvas.captureStream(10);
      navigator.mediaDevices.getUserMedia = async () => camera;
      const text = await platform.scanCode({ cancel: 'Cancel', flashOn: 'Light', flashOff: 'Dark' });
      return { text, isOn: camera.active, views: document.querySelectorAll('dialog').length };
    }, code);
  expect(await scan(encodeQR('key 1234 ', 'raw'))).toEqual({ text: 'key 1234 ', isOn: false, views: 0 });
  const [cancelledScan] = await Promise.all([scan([]), page.getByRole('button', { name: 'Cancel' }).click()]);
  expect(cancelledScan).toEqual({ text: '', isOn: false, views: 0 });
});
