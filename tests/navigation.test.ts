import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp('navigation');
afterAll(app.close);

const waitForTitle = (page: Page, text: string) => page.waitForFunction((wanted) => document.title === wanted, text);
const waitUntilGone = (page: Page) => page.getByText('Blue instead of red').waitFor({ state: 'detached' });
const goBack = (page: Page) => page.evaluate(() => history.back());

test('a page returns its result, and the one below keeps its text and scroll position', async () => {
  const page = await app.newPhone();
  await page.getByLabel('Name').fill('typed');
  const colour = page.getByText('Colour', { exact: true });
  await colour.scrollIntoViewIfNeeded();
  const place = await colour.boundingBox();

  await colour.dblclick();
  await page.getByText('Blue instead of red').click();
  await waitForTitle(page, 'Colour: blue');
  await waitUntilGone(page);
  await expect.poll(() => colour.boundingBox()).toEqual(place);

  await colour.click();
  await page.getByText('Blue instead of red').waitFor();
  await goBack(page);
  await waitForTitle(page, 'Colour: undefined');
  await waitUntilGone(page);
  await expect.poll(() => colour.boundingBox()).toEqual(place);
  expect(await page.getByLabel('Name').inputValue()).toBe('typed');
});

test('on a low screen, "Cancel" below the actions keeps its height', async () => {
  const page = await app.newPhone('/', { viewport: { width: 740, height: 150 } });
  await page.getByLabel('Name').waitFor();
  await goBack(page);
  const cancel = page.getByText('Cancel', { exact: true });
  const cutHeight = () =>
    cancel.evaluate(({ parentElement }) => parentElement!.scrollHeight - parentElement!.parentElement!.clientHeight);
  expect(await cutHeight()).toBe(0);
});

test('"Back" on the first page asks before leaving, also after a reload, and the history does not grow', async () => {
  const page = await app.newPhone();
  await page.getByLabel('Name').waitFor();
  const length = await page.evaluate(() => history.length);
  for (const answer of ['Cancel', 'Close']) {
    await goBack(page);
    await page.getByText(answer, { exact: true }).click();
    await waitForTitle(page, `exit: ${answer === 'Close' ? 'close' : undefined}`);
    await page.reload();
  }
  await page.getByLabel('Name').waitFor();
  expect(await page.evaluate(() => history.length)).toBe(length);
});

test.each([
  ['no-preference', true],
  ['reduce', false],
] as const)('a page slides in from the right, unless motion is reduced: %s', async (reducedMotion, slides) => {
  const page = await app.newPhone('/', { reducedMotion });
  const button = page.getByText('Colour', { exact: true });
  await button.scrollIntoViewIfNeeded();
  const left = await button.evaluate(async (element) => {
    (element as HTMLElement).click();
    await new Promise((done) => setTimeout(done, 50));
    const moving = document.getAnimations().filter((animation) => animation.effect?.getTiming().duration === 320);
    for (const animation of moving) {
      animation.pause();
      animation.currentTime = 40;
    }
    return [...document.querySelectorAll('p')].at(-1)!.getBoundingClientRect().left;
  });
  expect(left > 100).toBe(slides);
});

test('a sheet closes by Escape, by a tap outside and by pulling it down', async () => {
  const page = await app.newPhone();
  const sheet = page.getByRole('dialog');
  const waysToClose = [
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(200, 100),
    async () => {
      const grip = (await sheet.locator('[class*=handle]').boundingBox())!;
      await page.mouse.move(200, grip.y + 5);
      await page.mouse.down();
      await page.mouse.move(200, grip.y + 80, { steps: 4 });
      await page.mouse.up();
    },
  ];
  for (const close of waysToClose) {
    await page.getByText('Sheet', { exact: true }).click();
    await page.getByLabel('Colour').fill('green');
    await page.waitForFunction(() => document.getAnimations().length === 0);
    await close();
    await expect.poll(() => sheet.count()).toBe(0);
  }
});

test.each([
  [6, 320, 53.3, false],
  [7, 320, 72, true],
  [7, 560, 80, false],
])('%i tabs on a screen %i wide', async (count, width, expected, scrolls) => {
  const page = await app.newPhone(`/?tabs=${count}`, { viewport: { width, height: 700 } });
  const bar = page.getByTestId('tabs');
  await bar.waitFor();
  const widths = await bar.locator('button').evaluateAll((all) => all.map((one) => one.getBoundingClientRect().width));
  expect(widths.map((one) => one.toFixed(1))).toEqual(Array(count).fill(expected.toFixed(1)));
  // Where the full name has no room, the short one is whole.
  expect(await bar.locator('[data-fading]').count()).toBe(0);
  const fades = () => bar.evaluate((element) => [element.dataset.before, element.dataset.after].join());
  await expect.poll(fades).toBe(`false,${scrolls}`);
  if (!scrolls) return;
  await page.getByTestId('tabs.6').scrollIntoViewIfNeeded();
  await expect.poll(fades).toBe('true,false');
});
