import { expect, test, vi } from 'vitest';
import type { App } from '../../core/app';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext } from '../../ui/appContext';
import { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorView } from '../../ui/navigation/NavigatorView';
import { draw, press, step } from '../../ui/navigation/testStage';
import { PhotoGallery } from './PhotoGallery';

test('a held photo is the first of several to save', async () => {
  const platform = memoryPlatform();
  await loadTexts('en', platform.readAsset);
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const photos = ['a.jpg', 'b.jpg'].map((name) => ({ id: name, name }));
  const source = { list: async () => photos, read: async () => new Blob() };
  const navigator = new AppNavigator();
  await draw(
    <AppContext value={{ platform } as App}>
      <NavigatorView navigator={navigator} />
    </AppContext>,
  );
  await step(() => void navigator.push(PhotoGallery, { source, objectName: 'Gate' }));
  const ticked = () => [...document.querySelectorAll<HTMLInputElement>('input')].map(({ checked }) => checked);

  const photo = document.querySelector('[data-testid="photo.a.jpg"]')!;
  const point = (type: string) =>
    step(() => photo.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1, pointerType: 'touch' })));
  await point('pointerdown');
  await new Promise((resolve) => setTimeout(resolve, 550));
  await point('pointerup');
  await step(() => photo.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 })));
  expect([ticked(), navigator.entries.length]).toEqual([[true, false], 1]);
  await press('photo.b.jpg');
  await press('photo.a.jpg');
  expect(ticked()).toEqual([false, true]);
  await press('photos.cancel');
  expect(ticked()).toEqual([]);
});
