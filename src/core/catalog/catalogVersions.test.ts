import { createHash } from 'node:crypto';
import { beforeEach, expect, test } from 'vitest';
import { memoryFiles } from '../../platform/files';
import { httpOver } from '../../platform/http';
import { memoryPreferences } from '../../platform/preferences';
import type { JsonMap } from '../json/json';
import { CatalogStore } from './catalogStore';
import { catalogLabel, CatalogVersions } from './catalogVersions';
import { compareVersions, pointerForServer, pointerOf } from './pointer';
import { smallDocument, smallType } from './smallDocument';

const stable = pointerOf('stable');
const served = new Map<string, string>();
let requests: string[] = [];
let files = memoryFiles();
let preferences = memoryPreferences();

const document = (contentHash: string, builtAt: string, minVersion: string | null = null) => {
  const revision = { channel: 'stable', ref: contentHash, commit: '0123456789ab', contentHash, builtAt };
  const small = smallDocument([], { revision });
  return JSON.stringify({ ...small, app: { ...(small.app as JsonMap), minVersion } });
};
const buildOf = (text: string, name: string, more: JsonMap = {}): JsonMap => ({
  contentHash: name,
  catalog: `${name}.json`,
  sha256: createHash('sha256').update(text).digest('hex'),
  size: Buffer.byteLength(text),
  ...more,
});
const address = (name: string) => new URL(name, stable).href;

/** Publishes documents on the fake file server. The first one is the current build. */
function publish(...builds: [name: string, builtAt: string, more?: JsonMap][]) {
  const [current, ...fallbacks] = builds.map(([name, builtAt, more]) => {
    const text = document(name, builtAt, (more?.minAppVersion as string) ?? null);
    served.set(address(`${name}.json`), text);
    return buildOf(text, name, more);
  });
  served.set(stable, JSON.stringify({ format: 1, ...current, fallbacks }));
}

function versions() {
  return new CatalogVersions({
    http: httpOver(async ({ url }) => {
      requests.push(url.slice(url.lastIndexOf('/') + 1));
      const text = served.get(url);
      return text === undefined ? new Response(null, { status: 404 }) : new Response(text);
    }),
    preferences,
    store: new CatalogStore(files),
    readBuiltIn: async () => document('built-in', '2026-01-01'),
    readAppVersion: async () => '2.1.0',
  });
}

async function started() {
  const catalogs = versions();
  await catalogs.start(stable);
  return catalogs;
}

beforeEach(() => {
  served.clear();
  requests = [];
  files = memoryFiles();
  preferences = memoryPreferences();
});

test('a newer build takes effect at the next start', async () => {
  const catalogs = await started();
  publish(['newer', '2026-02-01']);
  expect(await Promise.all([catalogs.check(stable), catalogs.check('other')])).toEqual([
    { status: 'staged' },
    { status: 'staged' },
  ]);
  expect(requests).toEqual(['latest.json', 'newer.json']);
  expect([catalogLabel(catalogs.current), catalogs.hasPendingChange]).toEqual(['stable/built-in@01234567', true]);
  expect(await catalogs.check(stable)).toEqual({ status: 'staged' });

  const next = await started();
  expect([next.current.revision.ref, next.hasPendingChange]).toEqual(['newer', false]);
  expect(await next.check(stable)).toEqual({ status: 'upToDate' });
  expect(requests).toEqual(['latest.json', 'newer.json', 'latest.json', 'latest.json']);
});

test('a stored build is validated only once by each version of the app', async () => {
  const store = new CatalogStore(files);
  const refAtStart = async () => (await started()).current.revision.ref;
  const { objects } = smallDocument([smallType('0x1028001', { name: '' })]);
  const wrong = JSON.stringify({ ...JSON.parse(document('newer', '2026-02-01')), objects });
  await store.keepCurrent(stable, wrong, 'built-in');
  expect(await refAtStart()).toBe('built-in');
  await store.keepCurrent(stable, document('newer', '2026-02-01'), 'built-in');
  expect(await refAtStart()).toBe('newer');
  await store.keepCurrent(stable, wrong, 'built-in');
  expect(await refAtStart()).toBe('newer');
  await preferences.write('schema.checked', 'by another version');
  expect(await refAtStart()).toBe('built-in');
});

test.each<[string, (build: JsonMap) => void]>([
  [
    `Catalog sha256 ${createHash('sha256').update(document('newer', '2026-02-01')).digest('hex')}, pointer says 00`,
    (build) => (build.sha256 = '00'),
  ],
  ['pointer says 5', (build) => (build.size = 5)],
  ['Catalog newer, pointer says other', (build) => (build.contentHash = 'other')],
  ['Catalog ../x.json outside of', (build) => (build.catalog = '../x.json')],
  ['Catalog HTTP 404', (build) => (build.catalog = 'gone.json')],
  ['Catalog build without contentHash, catalog, sha256 or size', (build) => (build.size = 1.5)],
  ['Invalid minimal app version: 1.2.3.4', (build) => (build.minAppVersion = '1.2.3.4')],
])('stores nothing of an invalid download: %s', async (message, spoil) => {
  const catalogs = await started();
  publish(['newer', '2026-02-01']);
  const pointer = JSON.parse(served.get(stable)!);
  spoil(pointer);
  served.set(stable, JSON.stringify(pointer));
  const { status, error } = await catalogs.check(stable);
  expect([status, String(error)]).toEqual(['failed', expect.stringContaining(message)]);
  expect(await new CatalogStore(files).currentDocument(stable)).toBeUndefined();
  expect(catalogs.hasPendingChange).toBe(false);
});

test('an app that is too old takes a fallback build, or reports the version that it needs', async () => {
  const catalogs = await started();
  publish(['newest', '2026-03-01', { minAppVersion: '3.0' }], ['older', '2026-02-01', { minAppVersion: '2.1' }]);
  expect(await catalogs.check(stable)).toEqual({ status: 'staged', requiredVersion: '3.0' });
  publish(['newest', '2026-03-01', { minAppVersion: '3.0' }]);
  expect(await catalogs.check(stable)).toEqual({ status: 'appUpdateRequired', requiredVersion: '3.0' });
});

test('a channel that goes back to the running build takes back the pending one', async () => {
  publish(['newer', '2026-02-01']);
  await (await started()).check(stable);
  const catalogs = await started();
  publish(['newest', '2026-03-01']);
  expect(await catalogs.check(stable)).toEqual({ status: 'staged' });
  publish(['newer', '2026-02-01']);
  expect(await catalogs.check(stable)).toEqual({ status: 'upToDate' });
  expect([catalogs.hasPendingChange, (await started()).current.revision.ref]).toEqual([false, 'newer']);
});

test('a channel that goes back to the built-in build is followed, and so is another channel with the same build', async () => {
  const catalogs = await started();
  publish(['newer', '2026-02-01']);
  await catalogs.check(stable);
  publish(['built-in', '2026-01-01']);
  await catalogs.check(stable);
  expect((await started()).current.revision.ref).toBe('built-in');

  publish(['newer', '2026-02-01']);
  await catalogs.check(stable);
  const next = await started();
  const dev = pointerOf('dev');
  for (const name of ['latest.json', 'newer.json']) served.set(new URL(name, dev).href, served.get(address(name))!);
  await next.switchChannel('dev');
  expect(await next.check(dev)).toEqual({ status: 'staged' });
  expect((await started()).active).toMatchObject({ pointer: dev, catalog: { revision: { ref: 'newer' } } });
});

test('on the stable channel a newer built-in catalog wins', async () => {
  publish(['old', '2025-06-01']);
  const catalogs = await started();
  expect(await catalogs.check(stable)).toEqual({ status: 'upToDate' });
  expect((await started()).current.revision.ref).toBe('built-in');
});

test('a pinned version stays until it is removed', async () => {
  const catalogs = await started();
  publish(['newer', '2026-02-01']);
  await catalogs.check(stable);
  await catalogs.select('newer');
  publish(['newest', '2026-03-01']);
  expect(await catalogs.check(stable)).toEqual({ status: 'downloaded' });

  const next = await started();
  expect([next.selection, next.current.revision.ref]).toEqual(['newer', 'newer']);
  await next.loadLibrary();
  expect([...next.library.keys()]).toEqual(['newer', 'newest']);
  await next.remove('newer');
  expect([next.selection, next.hasPendingChange, [...next.library.keys()]]).toEqual(['bundled', true, ['newest']]);
  await expect(next.select('newer')).rejects.toThrow('Unknown schema: newer');
  expect((await started()).current.revision.ref).toBe('built-in');
});

test('the running version is downloaded anew for the next start if it was removed', async () => {
  publish(['newer', '2026-02-01']);
  await (await started()).check(stable);
  const catalogs = await started();
  await catalogs.remove('newer');
  await catalogs.select('auto');
  expect([catalogs.hasPendingChange, await catalogs.check(stable)]).toEqual([true, { status: 'upToDate' }]);
  expect([catalogs.hasPendingChange, (await started()).current.revision.ref]).toEqual([false, 'newer']);
});

test('a damaged list of the stored versions stops no update', async () => {
  publish(['newer', '2026-02-01']);
  const catalogs = await started();
  await files.replace(`schema.catalog.front1.${encodeURIComponent(stable)}.versions`, '["ol');
  expect(await catalogs.check(stable)).toEqual({ status: 'staged' });
  await catalogs.loadLibrary();
  expect([...catalogs.library.keys()]).toEqual(['newer']);
});

test('a failed write leaves the choice unchanged', async () => {
  const catalogs = await started();
  preferences.write = () => Promise.reject(new Error('Disk is full'));
  await expect(catalogs.select('bundled')).rejects.toThrow('Catalog cache write failed');
  expect(catalogs.selection).toBe('auto');
});

test('installs an earlier build of the history, which a later choice overrides', async () => {
  const catalogs = await started();
  publish(['newer', '2026-02-01']);
  const text = served.get(address('newer.json'))!;
  const revision = { ref: 'main', commit: 'abcdef0123', builtAt: '2026-02-01' };
  const build = buildOf(text, 'newer', { revision });
  served.set(address('history.json'), JSON.stringify({ format: 1, builds: [build, build] }));
  await catalogs.loadHistory();
  expect(catalogs.history.map(({ label }) => label)).toEqual(['stable/main@abcdef01']);
  await catalogs.install(catalogs.history[0]!);
  expect([catalogs.selection, catalogs.pending?.catalog.revision.ref]).toEqual(['newer', 'newer']);
  await Promise.all([catalogs.install(catalogs.history[0]!), catalogs.select('auto')]);
  expect(catalogs.selection).toBe('auto');
  await catalogs.switchChannel('dev');
  await expect(catalogs.install({ ...catalogs.history[0]!, pointer: stable })).rejects.toThrow(
    'Schema channel changed',
  );
});

test('compares versions by their numbers', () => {
  const pairs = [
    ['1.10', '1.9'],
    ['2.0.0', '2'],
    ['2.14.3+77', '2.14.4'],
  ] as const;
  expect(pairs.map(([one, other]) => compareVersions(one, other))).toEqual([1, 0, -1]);
});

test('the cabinets for tests and development follow the channel "dev"', () => {
  const servers = ['http://dev.lk.home.localhost', 'http://test.lk.home.localhost/x', 'http://my.home.localhost', ''];
  const dev = pointerOf('dev');
  expect(servers.map(pointerForServer)).toEqual([dev, dev, stable, stable]);
});
