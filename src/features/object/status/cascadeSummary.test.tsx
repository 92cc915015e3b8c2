import { expect, test } from 'vitest';
import type { App } from '../../../core/app';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { CloudObject } from '../../../core/objects/cloudObject';
import { AppContext } from '../../../ui/appContext';
import { draw, step, texts } from '../../../ui/navigation/testStage';
import { hasCascade } from './cascade';
import { CascadeSummary } from './CascadeSummary';

test.each([
  [{ enabled: 'true' }, true],
  [{ enabled: 'yes' }, false],
  [{ circuits: { 1: {} } }, true],
  [{ circuits: { 0: {} } }, false],
  [{ circuits: [0, 3] }, true],
  [{ order: [] }, false],
])('whether %j makes a cascade: %s', (cascade, isIt) => {
  expect(hasCascade(new CloudObject({ id: 5, type: 0x1001006, settings: { cascade } }))).toBe(isIt);
});

test('a cascade lists its circuits in order once it knows their names, and disappears without them', async () => {
  const dashboard = { cascade: { status: 2.5, order: [31, 32] } };
  const { object } = openTestObject({ circuits: {} }, { dashboard });
  object.relatedObjects = [object, new CloudObject({ id: 31, type: 0x2007001, name: 'Gas &amp; oil' })];
  await draw(
    <AppContext value={{ theme: { isDark: false } } as App}>
      <CascadeSummary object={object} />
    </AppContext>,
  );
  const card = () => ['status', 'count', 'order'].flatMap((part) => texts(`[data-testid="object.cascade.${part}"]`));
  expect(card()).toEqual(['—', '2', '\u00a0']);
  await step(() => {
    object.areSettingsLoaded = true;
    object.reportChange();
  });
  expect(card()).toEqual(['—', '2', 'Gas & oil  ·  #32']);
  await step(() => object.patch([{ jsonpath: '$.dashboard.cascade.order', operation: 'update', value: [] }]));
  expect(card()).toEqual([]);
});
