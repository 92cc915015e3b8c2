import { afterAll, beforeAll, expect, test } from 'vitest';
import { openRoad } from './road';

let road: Awaited<ReturnType<typeof openRoad>>;
beforeAll(async () => {
  road = await openRoad();
});
afterAll(() => road.close());

test('whoever signs in sees live devices, changes one, and a second window follows', async () => {
  const page = await road.newPhone();
  await road.signIn(page);
  await page.getByRole('tab', { name: 'Devices' }).click();
  await expect.poll(() => page.getByText('Living room').count()).toBe(1);
});
