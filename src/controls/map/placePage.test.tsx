import { expect, test, vi } from 'vitest';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { drawNavigator, press, step, texts, type } from '../../ui/navigation/testStage';
import { pickPlace } from './pickPlace';

test('a place can be typed if the map and the location are unavailable; a fixed place is only shown', async () => {
  const platform = memoryPlatform();
  await loadTexts('en', platform.readAsset);
  vi.stubGlobal('navigator', {
    geolocation: { getCurrentPosition: (_: unknown, refuse: (error: object) => void) => refuse({ code: 1 }) },
  });
  const navigator = await drawNavigator({ platform, theme: { isDark: false } });
  let chosenPlace: unknown;
  await step(() => void pickPlace(navigator, { title: 'Location' }).then((place) => (chosenPlace = place)));
  await expect.poll(() => texts('main').join()).toContain("The map can't be shown");
  await press('place.locate');
  await expect.poll(() => texts('[role=alert]')).toEqual(['Allow location access in your device settings.']);
  const field = document.querySelector('input')!;
  await step(() => field.focus());
  await type(field, 'at home');
  await press('place.choose');
  expect(texts('[role=alert]')).toContain('Enter latitude and longitude');
  await type(field, '55.75, 37.6184231');
  await press('place.choose');
  await expect.poll(() => chosenPlace).toEqual({ latitude: 55.75, longitude: 37.618423 });

  await step(
    () => void pickPlace(navigator, { title: 'Location', place: { latitude: 1, longitude: 2 }, isFixed: true }),
  );
  const shown = () => [texts('main').length, document.querySelectorAll('input, [data-testid="place.choose"]').length];
  await expect.poll(shown).toEqual([1, 0]);
});
