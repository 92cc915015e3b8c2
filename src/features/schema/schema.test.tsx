import { beforeAll, expect, test, vi } from 'vitest';
import { schemasOf } from '../../../cloud/areas/schema';
import { makeDevice } from '../../../tests/device';
import { pointerOf } from '../../core/catalog/pointer';
import type { JsonMap } from '../../core/json/json';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import SchemaVersionPage from './SchemaVersionPage';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

async function started() {
  vi.stubEnv('VITE_APP_VERSION', '3.1.9');
  const device = makeDevice();
  const app = await device.start();
  await app.catalogs.start(pointerOf('stable'));
  const navigator = await drawNavigator(app);
  const schemas = schemasOf(device.cloud);
  const publish = (ref: string, more?: JsonMap, channel: 'stable' | 'dev' = 'stable') =>
    schemas.publish(channel, ({ revision }) => Object.assign(revision!, { ref, contentHash: ref }), more);
  const open = (checksAtOnce = false) => step(() => void navigator.push(SchemaVersionPage, { checksAtOnce }));
  return { ...device, app, schemas, publish, open };
}

const seen = (id: string) => texts(`[data-testid="${id}"]`).join();
const rowOf = (id: string) => document.querySelector(`[data-testid="${id}"]`)?.parentElement?.textContent ?? '';

test('an earlier schema is pinned, and deleting it goes back to the built-in one', async () => {
  const { app, publish, open } = await started();
  publish('earlier');
  publish('newest');
  publish('future', { minAppVersion: '3.2.0' });
  await open();
  await press('schema.choose');
  await expect.poll(() => seen('schema.future')).toContain('Needs app version 3.2.0 or newer');
  expect(document.querySelector('button[data-testid="schema.future"]')).toBeNull();
  const ids = Array.from(document.querySelectorAll<HTMLElement>('[data-testid]'), ({ dataset }) => dataset.testid!);
  expect(ids.filter((id) => /future|newest|earlier/.test(id))).toEqual([
    'schema.future',
    'schema.newest',
    'schema.earlier',
  ]);

  await press('schema.earlier');
  await expect.poll(() => rowOf('schema.earlier')).toContain('Downloaded from server');
  expect([app.catalogs.selection, app.catalogs.pending?.catalog.revision.ref]).toEqual(['earlier', 'earlier']);

  await press('schema.delete.earlier');
  await press('Delete');
  await expect.poll(() => rowOf('schema.earlier')).toContain('Download and select');
  expect([app.catalogs.selection, app.catalogs.hasPendingChange]).toEqual(['bundled', false]);
});

test('only developers can change the channel, whose newest schema is loaded at once', async () => {
  const { app, publish, open } = await started();
  publish('daring', undefined, 'dev');
  await open();
  expect(rowOf('schema.channel')).toBe('');
  await step(() => app.settings.change({ debugEnabled: true }));
  await press('schema.channel');
  await press('dev');
  await expect.poll(() => seen('schema.pending')).toContain('daring');
});

test('a schema that cannot be loaded is not selected, and the page says why', async () => {
  const { app, schemas, publish, open } = await started();
  await open(true);
  await expect.poll(() => texts('[role=status]')).toEqual(['The schema is up to date']);
  publish('newest', { size: 7 });
  const scrollIntoView = vi.spyOn(Element.prototype, 'scrollIntoView');
  await press('schema.choose');
  await expect.poll(() => rowOf('schema.newest')).toContain('Download');
  await press('schema.newest');
  await expect
    .poll(() => seen('schema.failure'))
    .toMatch(/^The schema could not be changed: Catalog size \d+, pointer says 7$/);
  expect(scrollIntoView).toHaveBeenCalled();
  schemas.publish('stable', (document) => {
    Object.assign(document.revision!, { contentHash: 'broken' });
    document.icons = [];
  });
  await press('schema.refresh');
  await expect.poll(() => rowOf('schema.broken')).toContain('Download');
  await press('schema.broken');
  await expect.poll(() => seen('schema.failure')).toContain('Catalog member "icons" is not a map');
  expect(app.catalogs.selection).toBe('auto');
});
