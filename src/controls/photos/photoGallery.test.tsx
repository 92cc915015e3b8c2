import { beforeAll, expect, test, vi } from 'vitest';
import { Notices } from '../../core/notices';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step } from '../../ui/navigation/testStage';
import { PhotoGallery } from './PhotoGallery';
import type { Photo } from './photos';

const platform = memoryPlatform();
beforeAll(() => loadTexts('en', platform.readAsset));

test('a long press on a photo starts a selection with it', async () => {
  const photos = ['a.jpg', 'b.jpg'].map((name) => ({ id: name, name }));
  const source = { list: async () => photos, read: async () => new Blob() };
  const navigator = await drawNavigator({ platform });
  await step(() => void navigator.push(PhotoGallery, { source, objectName: 'Gate' }));
  const ticked = () => [...document.querySelectorAll<HTMLInputElement>('input')].map(({ checked }) => checked);

  const photo = document.querySelector('[data-testid="photo.a.jpg"]')!;
  const point = (type: string) =>
    step(() => photo.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1, pointerType: 'touch' })));
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await point('pointerdown');
  await step(() => vi.advanceTimersByTime(500));
  vi.useRealTimers();
  await point('pointerup');
  await step(() => photo.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 })));
  expect([ticked(), navigator.entries.length]).toEqual([[true, false], 1]);
  await press('photo.b.jpg');
  await press('photo.a.jpg');
  expect(ticked()).toEqual([false, true]);
  await press('photos.cancel');
  expect(ticked()).toEqual([]);
});

test('the full screen closes with the last photo, even if the response to its deletion was lost', async () => {
  const photos = [{ id: 1, name: 'a.jpg' }];
  const remove = async () => {
    photos.pop();
    throw new Error('lost');
  };
  const list = () => new Promise<Photo[]>((resolve) => setTimeout(() => resolve([...photos])));
  const source = { list, read: async () => new Blob(), remove };
  const navigator = await drawNavigator({ platform, notices: new Notices() });
  await step(() => void navigator.push(PhotoGallery, { source, objectName: 'Gate' }));
  for (const id of ['photo.1', 'photo.delete', 'delete']) {
    await expect.poll(() => document.querySelector(`[data-testid="${id}"]`)).not.toBeNull();
    await press(id);
  }
  await expect.poll(() => navigator.entries).toHaveLength(1);
});
