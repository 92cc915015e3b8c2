import { expect, test } from 'vitest';
import type { JsonMap } from '../../../core/json/json';
import { press, texts } from '../../../ui/navigation/testStage';
import { showTile } from './testTile';

const controller = 0x1001001;
const meter = 0x1018002;
const refresh = '[data-testid="object.balance-refresh"]';

test('a controller shows the balance from the message of its operator, and can ask for a new one', async () => {
  const { home } = await showTile(controller, 5, { 'network.gsm.last_message': 'Ваш баланс минус 50 руб' });
  expect(texts('[data-testid="tile.system.balance"] > span')).toEqual(['-50,00₽']);
  await press('object.balance-refresh');
  expect(home.commands.commands).toMatchObject([{ objectId: 5, command: 16 }]);
});

test.each([
  [7, 1],
  [3, 0],
])('while the card is in state %d there are %d buttons that ask for the balance', async (state, count) => {
  await showTile(controller, 2, { 'network.gsm.state': state });
  expect(document.querySelectorAll(refresh)).toHaveLength(count);
});

test.each<[string, JsonMap, string[]]>([
  ['', {}, ['62%', '186,40кВт·чof 300 кВт·ч', 'var(--accent)']],
  [
    ' that is hardly over its limit',
    { 'dashboard.month_expense': 301.2 },
    ['100%', '301,20кВт·чof 300 кВт·ч', 'var(--bad)'],
  ],
  [' without a limit', { 'settings.notifications.monthly.enabled': false }, ['—', '186,40кВт·чЗа месяц']],
  [' of a meter out of reach', { 'state.status': 0 }, ['—', '—За месяц']],
])('the monthly consumption%s', async (_, values, [percent, spent, ...colours]) => {
  await showTile(meter, 4, values);
  const ring = '[data-testid="tile.energy.month-ring"]';
  expect([...texts(ring), ...texts('[data-testid="tile.energy.month"]')]).toEqual([percent, spent]);
  const filled = [...document.querySelectorAll<SVGElement>(`${ring} circle[stroke-dasharray]`)];
  expect(filled.map(({ style }) => style.stroke)).toEqual(colours);
});
