import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { readJsonPath } from '../../core/json/read';
import { press, step, texts } from '../../ui/navigation/testStage';
import { addFavourites } from './addFavourites';
import { Favourites } from './favourites';
import OldMainPage from './OldMainPage';

const otto = { email: 'otto@home.test', password: 'warm-house-2' };

test('chosen favourites stay chosen without a connection, and can be saved once it is back', async () => {
  const { app, hub, cloud, navigator } = await openHome(otto);
  const { oldHome } = cloud.account(otto.email, 'old')!;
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

test('without a controller, the user is told to add one first', async () => {
  const { app, hub, cloud, navigator } = await openHome(otto);
  cloud.account(otto.email, 'old')!.oldHome.objects.clear();
  const favourites = new Favourites(app, hub);
  await favourites.systemsPager.loadAll();
  await step(() => void addFavourites({ app, hub, navigator }, favourites));
  await press('systems');
  await expect.poll(() => document.body.textContent).toContain('First add a controller under “Devices”.');
});

test('a double tap asks only once what to add, however long the code takes to load', async () => {
  const { navigator } = await openHome(otto);
  await step(() => void navigator.push(OldMainPage, { label: 'Home' }));
  const addButton = document.querySelector<HTMLElement>('[data-testid="board.add"]')!;
  await step(() => {
    addButton.click();
    addButton.click();
  });
  const questions = () => texts('[data-testid="devices"]').length;
  await expect.poll(questions).toBeGreaterThan(0);
  expect(questions()).toBe(1);
});
