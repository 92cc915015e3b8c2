import type { Locator } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { startApp } from './startApp';

const app = await startApp(undefined, ['shared', 'devices']);
afterAll(app.close);

const meter = 11_050;
const lights = 11_040;
const adapter = 11_060;
const pressureSensor = 11_028;
const programme = 3201;
const home = app.cloud.account('otto@home.test', 'old')!.oldHome;
for (const id of [meter, lights]) home.set(id, 'lk.favorite', 1);
home.favouriteOrder = [meter, lights];
home.set(programme, 'config.flags.control_from_schedule', 1);

const looks = [
  { name: 'a narrow phone', width: 320, textScale: 1 },
  { name: 'the largest letters', width: 360, textScale: 2 },
];

/** Opens the app in Russian, whose words are long. */
async function open({ width, textScale }: (typeof looks)[number], email: string, password: string) {
  const page = await app.newPhone('/', { viewport: { width, height: 844 }, locale: 'ru-RU' });
  await app.signIn(page, email, password);
  await page.addStyleTag({ content: `:root { --text-scale: ${textScale} !important }` });
  return page;
}

const isWhole = (text: Locator) =>
  text.evaluate((element) => {
    const lines = document.createRange();
    lines.selectNodeContents(element);
    return element.scrollWidth <= element.clientWidth && lines.getClientRects().length === 1;
  });

const isUncut = (text: Locator) => text.evaluate((element) => element.scrollWidth <= element.clientWidth);

const endOf = async (place: Locator) => {
  const { x, width } = (await place.boundingBox())!;
  return x + width;
};

test.each(looks)('titles, buttons, tabs and readings are not cut off on $name', async (look) => {
  const page = await open(look, 'ann@home.test', 'warm-house-1');
  await page.getByTestId('tile.status').last().waitFor();
  const overflows = await page
    .getByTestId('tile.body')
    .evaluateAll((bodies) => bodies.map((body) => body.scrollHeight - body.clientHeight));
  expect(Math.max(...overflows)).toBeLessThanOrEqual(1);
  for (const [tab, title] of Object.entries({ devices: 'Устройства', programms: 'Программы' })) {
    await page.getByTestId(`tabs.${tab}`).click();
    await expect.poll(() => isWhole(page.getByRole('heading', { name: title }))).toBe(true);
    expect(await isUncut(page.getByText(/^Контр\.: /).filter({ visible: true }))).toBe(true);
  }
  await page.getByRole('button', { name: 'Развернуть: House' }).last().click();
  expect(await isUncut(page.getByText('Работа в каскаде'))).toBe(true);
  for (const id of ['tabs.more', 'settings.trusted-users', 'access.friends.add']) await page.getByTestId(id).click();
  await expect.poll(() => isWhole(page.getByText('Отправить', { exact: true }))).toBe(true);

  const old = await open(look, 'otto@home.test', 'warm-house-2');
  for (const name of ['Виджеты', 'Проекты']) expect(await isWhole(old.getByText(name, { exact: true }))).toBe(true);
  const readings = old.getByTestId(`favourite.${meter}`).first().getByRole('definition');
  await readings.first().waitFor();
  const boxes = await readings.evaluateAll((all) => all.map((one) => one.getBoundingClientRect().top));
  expect([boxes.length, new Set(boxes).size]).toEqual([4, 1]);
  for (const reading of await readings.all()) expect(await isWhole(reading)).toBe(true);
  expect(await isUncut(old.getByTestId(`favourite.${lights}`).first().getByText('Выключено'))).toBe(true);
});

test('on a narrow phone all presets for painting a week are visible', async () => {
  const page = await open(looks[0]!, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('offer.later').click();
  await page.getByTestId('tabs.programms').click();
  await page.getByTestId(`object.${programme}`).click();
  await page.getByTestId('programme.schedule').click();
  const comfort = page.getByRole('button', { name: 'Комфорт' });
  await expect.poll(() => endOf(comfort)).toBeLessThanOrEqual(320);
});

test('on a narrow phone the tile of a circuit shows its readings whole beside its buttons', async () => {
  const page = await open(looks[0]!, 'ann@home.test', 'warm-house-1');
  for (const id of ['dashboard.actions', 'dashboard.actions.add_widget', 'picker.category.programs'])
    await page.getByTestId(id).click();
  await page.getByRole('button', { name: /^Warm floor/ }).click();
  await page.getByTestId('widget_preset.4').click();
  await page.getByTestId('decision.page').waitFor({ state: 'detached' });
  const water = page.getByTestId('tile.circuit.coolant').getByText('41,5');
  await expect.poll(() => isWhole(water)).toBe(true);
});

test('on a narrow phone a title beside a button breaks no word', async () => {
  const page = await open(looks[0]!, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('offer.later').click();
  await page.getByTestId('tabs.more').click();
  await page.getByTestId('more.old-trusted-users').click();
  await page.getByTestId('trustedUsers.add').click();
  await expect.poll(() => isWhole(page.getByRole('heading', { name: 'Приглашение' }))).toBe(true);
});

test('on a narrow phone the buttons of a question break no word, and are side by side', async () => {
  const page = await open(looks[0]!, 'ann@home.test', 'warm-house-1');
  await page.goto(`${app.address}/device/412?tab=service`);
  await page.getByRole('button', { name: 'Перезапустить' }).click();
  const confirm = page.getByTestId('service.confirm');
  await expect.poll(() => isWhole(confirm.getByText('Перезапустить'))).toBe(true);
  const top = (button: HTMLElement) => button.offsetTop;
  expect(await confirm.evaluate(top)).toBe(await page.getByTestId('service.cancel').evaluate(top));
});

test('on a narrow phone an info button follows the last word of its title', async () => {
  const page = await open(looks[0]!, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('offer.later').click();
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('textbox', { name: 'Поиск' }).fill('Radio upstairs');
  await page.getByTestId(`object.${adapter}`).click();
  const button = page.getByText('Доступна новая версия ПО', { exact: true }).locator('xpath=../button');
  const indent = await button.evaluate((one: HTMLElement) => one.offsetLeft - one.parentElement!.offsetLeft);
  expect(indent).toBeGreaterThan(10);
});

test('with the largest letters choices and actions fit on the screen', async () => {
  const page = await open(looks[1]!, 'ann@home.test', 'warm-house-1');
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('button', { name: /^House/ }).click({ button: 'right' });
  await expect.poll(() => endOf(page.getByTestId('lists.batch.more.trigger'))).toBeLessThan(360);
  await page.getByTestId('tabs.more').click();
  await page.getByRole('button', { name: /^Друзья/ }).click();
  // Waits until the page has slid in.
  await expect.poll(() => endOf(page.getByTestId('access.kind.technicians'))).toBeLessThan(360);
  await page.getByRole('button', { name: /^Neighbour/ }).click();
  await expect.poll(() => endOf(page.getByTestId('access.member.alias'))).toBeLessThan(360);
});

test('with the largest letters an electricity meter and the editor of its name are not cut off', async () => {
  const page = await open(looks[1]!, 'ann@home.test', 'warm-house-1');
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('textbox', { name: 'Поиск' }).fill('Electr');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: /^Electricity/ }).click();
  const phases = page.getByTestId('object.phases');
  const texts = phases.getByRole('cell').or(phases.getByRole('rowheader'));
  await texts.first().waitFor();
  for (const text of await texts.all()) expect(await isWhole(text)).toBe(true);
  await page.getByTestId('object.rename').click();
  await expect.poll(() => isWhole(page.getByRole('heading', { name: 'Название' }))).toBe(true);
});

const sizeOf = (text: Locator) => text.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize));

test('the target of a circuit grows with the letters', async () => {
  const page = await open(looks[1]!, 'ann@home.test', 'warm-house-1');
  await page.getByText('Radiators', { exact: true }).click();
  const target = page.getByRole('textbox', { name: 'Заданная температура' });
  await expect.poll(() => sizeOf(target)).toBeGreaterThan(30);
});

test('in the old cabinet the temperatures of a programme grow with the letters, and a long name is whole', async () => {
  const page = await open(looks[1]!, 'otto@home.test', 'warm-house-2');
  await page.getByTestId('offer.later').click();
  await page.getByTestId('tabs.programms').click();
  await page.getByTestId(`object.${programme}`).click();
  const temperature = page.getByTestId('programme.status').getByText(/^[\d.]+°$/);
  await expect.poll(() => sizeOf(temperature.first())).toBeGreaterThan(30);
  await page.goBack();
  await page.getByTestId('tabs.devices').click();
  await page.getByRole('textbox', { name: 'Поиск' }).fill('Pressure');
  await page.getByTestId(`object.${pressureSensor}`).click();
  const name = page.getByRole('heading', { name: 'Pressure in the pipes' }).locator('span');
  await expect.poll(() => name.evaluate((text) => text.scrollHeight - text.clientHeight)).toBeLessThan(5);
});

test('with the largest letters the offer of the new cabinet shows its buttons whole', async () => {
  const account = app.cloud.account('otto@home.test', 'old')!;
  account.isOfferedMove = true;
  const page = await open(looks[1]!, account.email, account.password);
  await page.getByTestId('offer.later').click();
  const button = page.getByTestId('server_message.button');
  await button.waitFor();
  const cutOff = () => button.evaluate((one) => one.scrollHeight - one.clientHeight);
  await expect.poll(cutOff).toBeLessThanOrEqual(0);
});
