import { afterAll, expect, test, vi } from 'vitest';
import { startApp } from '../../../tests/startApp';

// Builds the app for production.
vi.stubEnv('NODE_ENV', 'production');
const app = await startApp();
afterAll(app.close);

const thermometer = 0x100c001;

/** Creates a board of thermometers, with ids from 5000 on. Returns its test id in the view menu. */
async function addObjects(count: number): Promise<string> {
  const { cloud } = app;
  const { home } = cloud.accounts[0]!;
  const token = cloud.signIn('ann@home.test', 'new');
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' };
  const post = async (path: string, body: object) => {
    const request = { method: 'POST', headers, body: JSON.stringify(body) };
    return (await cloud.fetch(new Request(`http://my.home.test/api/v4/${path}`, request))).json();
  };
  const { id } = await post('widgets/workspaces', { name: 'Readings', order: 9 });
  for (let at = 0; at < count; at++) {
    home.put(5000 + at, thermometer, `Room ${at}`, 412, { state: { status: 7, value: 20 } });
    const place = { workspace_id: id, column: at % 2, row: at >> 1, size: 1 };
    await post('widgets/one', { ...place, object_id: 5000 + at, settings: { preset: 1 } });
  }
  return `dashboard.view.workspace.${id}`;
}

/** A fixed amount of work, to measure the machine's speed. */
function work(): void {
  let seed = 1;
  const random = () => (seed = (seed * 48271) % 2147483647);
  for (let round = 0; round < 12; round++) {
    const item = () => ({ id: random(), name: `item ${random()}`, isOn: random() % 2 === 0 });
    const list = Array.from({ length: 10_000 }, item);
    list.sort((one, other) => (one.name < other.name ? -1 : one.name > other.name ? 1 : 0));
    JSON.stringify(list);
  }
}

test('a reading on a board of 60 tiles runs hardly any code', async () => {
  const workspace = await addObjects(60);
  const page = await app.newPhone();
  await app.signIn(page);
  await page.getByTestId('dashboard.view').click();
  await page.getByTestId(workspace).click();
  await page.locator('article').nth(59).waitFor();
  await page.waitForTimeout(2000);

  const phone = await page.context().newCDPSession(page);
  // The page's own CPU time, regardless of other load.
  await phone.send('Performance.enable', { timeDomain: 'threadTicks' });
  const timeOf = async (part: 'ScriptDuration' | 'TaskDuration', act: () => unknown) => {
    const read = async () => (await phone.send('Performance.getMetrics')).metrics.find(({ name }) => name === part)!;
    const before = await read();
    await act();
    await page.waitForTimeout(100);
    return 1000 * ((await read()).value - before.value);
  };
  const units = [
    await timeOf('TaskDuration', () => page.evaluate(work)),
    await timeOf('TaskDuration', () => page.evaluate(work)),
  ];
  const times: number[] = [];
  for (let value = 0; value < 40; value++)
    times.push(await timeOf('ScriptDuration', () => app.cloud.accounts[0]!.home.set(5000, 'state.value', value)));
  const share = times.toSorted((one, other) => one - other)[20]! / Math.max(...units);
  console.log(`A reading takes ${share.toFixed(4)} of the fixed piece of work`);
  expect(await page.locator('article').first().textContent()).toContain('39');
  // Redrawing the whole tile takes twice as long, which tests of tiles would catch; the whole board, eight times.
  expect(share).toBeLessThan(0.015);
}, 120_000);
