import { afterAll, expect, test } from 'vitest';
import { schemasOf } from '../cloud/areas/schema';
import { startApp } from './startApp';

const app = await startApp(undefined, ['access']);
afterAll(app.close);

/** Removes the APIs that the oldest supported phones lack. */
function removeNewApis() {
  const newApis: [object, string][] = [
    [URL, 'canParse parse'],
    [Promise, 'withResolvers try'],
    [Set.prototype, 'union intersection difference symmetricDifference isSubsetOf isSupersetOf isDisjointFrom'],
    [
      Object.getPrototypeOf(Object.getPrototypeOf([].values())),
      'drop every filter find flatMap forEach map reduce some take toArray',
    ],
    [Object, 'groupBy'],
    [Map, 'groupBy'],
    [Array, 'fromAsync'],
    [AbortSignal, 'any'],
    [FileSystemFileHandle.prototype, 'createWritable'],
    [globalThis, 'Iterator requestIdleCallback scheduler'],
  ];
  for (const [owner, names] of newApis) for (const name of names.split(' ')) Reflect.deleteProperty(owner, name);
}

const pushFile = 'fcmPushList.jsonl';

test('the oldest phone switches a light, takes a newer catalog, and shortens its list of pushes', async () => {
  const { cloud } = app;
  const ann = cloud.account('ann@home.test', 'new')!;
  const page = await app.newPhone('/widget', { permissions: ['notifications'] });
  schemasOf(cloud).publish('stable', (document) => Object.assign(document.revision!, { ref: 'next' }));
  await page.addInitScript(removeNewApis);
  await page.goto(app.address);
  await app.signIn(page);
  await page.getByRole('article', { name: 'Garden lights' }).getByRole('button').last().click();
  await expect.poll(() => cloud.calls.some(({ path }) => path.endsWith('602/command'))).toBe(true);

  await expect.poll(() => cloud.calls.some(({ path }) => path.endsWith('mobile/token'))).toBe(true);
  const other = await page.context().newPage();
  await other.goto(`${app.address}/widget`);
  await other.evaluate(async (name) => {
    const folder = await navigator.storage.getDirectory();
    const stream = await (await folder.getFileHandle(name, { create: true })).createWritable();
    await stream.write('{"timeStamp":"05 March 2026, 09:07"}\n'.repeat(399));
    await stream.close();
  }, pushFile);
  cloud.pushes.send(ann, { title: 'Hall', body: 'Leak' });
  const lines = () =>
    page.evaluate(async (name) => {
      const folder = await navigator.storage.getDirectory();
      return (await (await (await folder.getFileHandle(name)).getFile()).text()).trim().split('\n');
    }, pushFile);
  await expect.poll(async () => (await lines()).length).toBe(200);
  expect((await lines()).at(-1)).toContain('Leak');

  await page.getByTestId('tabs.more').click();
  const next = page.getByText('/next@');
  await page.getByTestId('settings.schema-version.update').waitFor();
  expect(await next.count()).toBe(0);
  await page.reload();
  await next.waitFor();
});
