import { afterAll, expect, test } from 'vitest';
import { openRoad } from './road';

const road = await openRoad();
afterAll(road.close);

test('when the cloud ends the session, the sign-in form stands and no stream stays open', async () => {
  const { cloud } = road;
  const page = await road.newPhone();
  await road.signIn(page);
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('button', { name: /^House/ }).waitFor();
  await expect.poll(() => cloud.streams.open.size).toBeGreaterThan(1);
  cloud.signOut([...cloud.sessions.keys()].at(-1)!);
  await page.getByTestId('login.email').waitFor();
  await expect.poll(() => cloud.streams.open.size).toBe(0);
  expect(cloud.missed).toEqual([]);
});
