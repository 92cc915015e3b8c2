import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import LinkedObjectsPage from './LinkedObjectsPage';

test('an object is removed after a confirmation; if the cloud refuses, it stays and the reason is shown', async () => {
  const navigator = await drawNavigator({ theme: { isDark: false } });
  const sensor = (id: number, name: string) => parseObjectRecord({ id, cloud_type: 1441, config: { name } });
  const items = observable.array([sensor(5, 'Door'), sensor(7, 'Window')], { deep: false });
  const onRemove = vi.fn(async (record: ObjectRecord) => {
    if (record.id === 7) throw new Error('The cloud says no');
    items.remove(record);
  });
  await step(
    () => void navigator.push(LinkedObjectsPage, { title: 'Sensors', items: () => items, onRemove, noun: 'it' }),
  );
  await press('object.5.remove');
  await press('linked.remove.cancel');
  expect(onRemove).not.toHaveBeenCalled();
  await press('object.5.remove');
  await press('linked.remove.confirm');
  await expect.poll(() => texts('[data-testid$=".remove"]').length).toBe(1);
  await press('object.7.remove');
  await press('linked.remove.confirm');
  await expect.poll(() => texts('[role=alert]').join()).not.toBe('');
  await press('linked.remove.cancel');
  expect(items.map(({ name }) => name)).toEqual(['Window']);
});
