import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp(undefined, ['cameras', 'migration']);
afterAll(app.close);

const visible = (page: Page, id: string | RegExp) => page.getByTestId(id).filter({ visible: true });

test('an empty home offers to move the tiles of the old cabinet, and shows them afterwards', async () => {
  const page = await app.newPhone();
  await app.signIn(page, 'mila@home.test', 'warm-house-5');
  await page.getByRole('heading', { name: 'Your widgets are waiting' }).waitFor();
  await page.getByRole('main').getByTestId('dashboard.migration').click();
  await page.getByTestId('dashboard.migration.start').click();
  const onTheirWay = page.getByRole('heading', { name: 'Widgets are on their way' });
  await onTheirWay.waitFor();
  await page.reload();
  await onTheirWay.waitFor();
  await page.getByText('Some widgets could not be brought over').waitFor();
  await page.getByText('Leak in the shower').waitFor();
  await visible(page, 'dashboard.migration').click();
  await expect.poll(() => page.getByText('Old pump').count()).toBe(1);
  await page.reload();
  const otherTilesHint = page.getByText('Your other widgets are on another workspace');
  await otherTilesHint.waitFor();
  // A user who has just created a workspace knows the others.
  await page.getByTestId('dashboard.actions').click();
  await page.getByTestId('dashboard.actions.new_workspace').click();
  await page.getByTestId('workspace.create.name').fill('Cellar');
  await page.getByTestId('workspace.create.confirm').click();
  await otherTilesHint.waitFor({ state: 'detached' });
  await page.getByTestId('dashboard.empty.addWidget').waitFor();
});

test('access that is moved in part lists the friends again, and all titles and buttons fit a narrow phone', async () => {
  const page = await app.newPhone('/', { viewport: { width: 360, height: 740 }, locale: 'ru-RU' });
  await app.signIn(page, 'mila@home.test', 'warm-house-5');
  const lineCount = (title: string) =>
    page.getByRole('heading', { name: title }).evaluate((heading) => {
      const text = document.createRange();
      text.selectNodeContents(heading);
      return text.getClientRects().length;
    });
  await page.goto(`${app.address}/monitoring`);
  await visible(page, 'monitoring.migration').waitFor();
  expect(await lineCount('Temperatures')).toBe(1);
  await page.getByTestId('tabs.more').click();
  await page.getByTestId('settings.trusted-users').click();
  await page.getByTestId('access.friends.migration').click();
  await page.getByTestId('dashboard.migration.start').click();
  await page.getByText('Перенос…').waitFor();
  await page.addStyleTag({ content: ':root { --text-scale: 2 !important }' });
  expect(await lineCount('Друзья')).toBe(1);
  const listCalls = () => app.cloud.calls.filter(({ url }) => url.includes('/friends?statuses=1'));
  const { length } = listCalls();
  await page.getByTestId('access.friends.migration.errors').waitFor();
  await expect.poll(() => listCalls().length).toBeGreaterThan(length);
  const { x, width } = (await page.getByTestId('access.friends.add').boundingBox())!;
  expect(x + width).toBeLessThan(360);
});

test('a photo appears once it is taken, and the full screen closes with the last one', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  await page.goto(`${app.address}/object/29001`);
  await visible(page, 'photo.3').waitFor();
  await visible(page, 'object.shot').click();
  await visible(page, 'photo.4').click();
  const deleted = () => app.cloud.calls.filter(({ method }) => method === 'DELETE').length;
  for (let count = 1; count <= 4; count++) {
    await page.getByTestId('photo.delete').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
    await expect.poll(deleted).toBe(count);
  }
  await page.getByText('No pictures yet').waitFor();
  await expect.poll(() => page.getByTestId('photo.close').count()).toBe(0);
});

test('no object of a plan is hidden by the message that its picture is missing', async () => {
  const { projects } = app.cloud.account('otto@home.test', 'old')!.oldHome;
  const plan = { img: { src: 'missing.svg' }, equipments: { 3101: { id: 3101, x: 26, y: 20 } } };
  projects.push({ id: 7, name: 'Cellar', project_type: 1, main_project: 0, project_data: plan });
  const page = await app.newPhone();
  await app.signIn(page, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('main.view.1').click();
  await page.getByTestId('projects.row.7').click();
  await page.getByRole('alert').waitFor();
  await visible(page, 'project.element.object.3101').tap();
  await expect.poll(() => page.getByTestId('project.element.delete').count()).toBe(1);
});

test('"More" counts the messages about a move until they are hidden', async () => {
  const page = await app.newPhone();
  await app.signIn(page, 'mila@home.test', 'warm-house-5');
  await page.getByTestId('tabs.more').click();
  await expect.poll(() => page.getByTestId('ze2-cloud.count').textContent()).toMatch(/^\d$/);
  await page.getByTestId('ze2-cloud.open').click();
  await page.getByText('Contact’s name').waitFor();
  await page.getByTestId('ze2-cloud.hide').click();
  await page.getByText('The messages about the move are hidden').waitFor();
  await visible(page, 'nav.back').click();
  await expect.poll(() => page.getByTestId('ze2-cloud.open').count()).toBe(0);
});

test('a camera added by hand stays, and its password is not stored in plain text', async () => {
  const page = await app.newPhone();
  await app.signIn(page);
  const open = async () => {
    await page.getByTestId('tabs.more').click();
    await visible(page, 'settings.tab.cameras').click();
  };
  await open();
  await page.getByTestId('cameras.add').click();
  await page.getByTestId('camera.uid').fill('QV-PORCH-03');
  await page.getByTestId('camera.password').fill('porch-4713');
  await page.getByTestId('camera.save').click();
  await visible(page, 'camera.QV-PORCH-03').waitFor();
  await page.goto(`${app.address}/main`);
  await open();
  const window = page.waitForEvent('popup');
  await visible(page, 'camera.QV-PORCH-03').click();
  expect((await window).url()).toContain('cameras.home.localhost');
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('porch-4713');
});
