import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { readJsonPath } from '../../core/json/read';
import { press, step, texts } from '../../ui/navigation/testStage';
import { addFavourites } from './addFavourites';
import { Favourites } from './favourites';

test('chosen favourites stay chosen without a connection, and can be saved once it is back', async () => {
  const { app, hub, cloud, navigator } = await openHome({ email: 'otto@home.test', password: 'warm-house-2' });
  const { oldHome } = cloud.account('otto@home.test', 'old')!;
  const isSaved = () => readJsonPath(['lk', 'favorite'], oldHome.get(3013), 'boolean');
  await step(() => void addFavourites({ app, hub, navigator }, new Favourites(app, hub)));
  await press('systems');
  await expect.poll(() => texts('[data-testid="object.3013"]')).toHaveLength(1);
  await press('object.3013');
  cloud.fail('objects/add_favorite_objects', 'drop');
  await press('picker.save');
  await expect.poll(() => app.notices.current?.tone).toBe('error');
  expect(isSaved()).not.toBe(true);
  await press('picker.save');
  await expect.poll(() => texts('[data-testid="picker.save"]')).toEqual([]);
  expect(isSaved()).toBe(true);
});
