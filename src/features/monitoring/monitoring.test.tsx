import { expect, onTestFinished, test } from 'vitest';
import { openHome } from '../../../tests/home';
import { TableList } from '../../core/lists/tables';
import { press, step, texts, type } from '../../ui/navigation/testStage';
import { Monitoring } from './monitoring';
import MonitoringPage from './MonitoringPage';

async function open(trouble?: string) {
  const { app, hub, cloud, navigator } = await openHome();
  if (trouble) cloud.fail(trouble, { status: 500 });
  await step(() => void navigator.push(MonitoringPage, {}));
  const sentChanges = () =>
    cloud.calls
      .filter(({ method, path }) => path.includes('/monitoring') && method !== 'GET')
      .map(({ params }) => params);
  return { app, hub, cloud, navigator, sentChanges };
}

const cells = () => texts('[data-testid^="monitoring.cell."]');
const tap = (id: string) => step(() => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)!.click());
/** Opens the menu, which is lazy-loaded, and chooses an entry. */
async function choose(entry: string) {
  await press('monitoring.menuButton');
  await expect.poll(() => texts(`[data-testid="${entry}"]`)).toHaveLength(1);
  await tap(entry);
}

test('a text fills a cell, and is removed again if the cloud refuses it', async () => {
  const { app, cloud } = await open();
  await expect.poll(cells).toHaveLength(4);
  const [, , , empty] = cells();
  expect([cells()[0], empty]).toEqual([expect.stringMatching(/^Living room[\d.]+°C$/), '']);
  const fillCell = async () => {
    await tap('monitoring.cell.4');
    await press('monitoring.cell.textChoice');
    await type(document.querySelector('[data-testid="monitoring.cell.text"]')!, ' Cellar ');
    await press('monitoring.cell.apply');
  };
  cloud.fail('PATCH monitoring/:id', { status: 500 });
  await fillCell();
  await expect.poll(() => app.notices.current?.tone).toBe('error');
  expect(cells()[3]).toBe('');
  await fillCell();
  await expect.poll(() => cells()[3]).toBe('Cellar');
});

test('a column can be inserted after the last one, even if that has just moved, and tables can be deleted and created', async () => {
  const { app, sentChanges, navigator, cloud } = await open();
  await expect.poll(cells).toHaveLength(4);
  await tap('monitoring.column.2');
  await app.newCabinet.v3Call('monitoring/1', 'PUT', { columns: { count: 1, order: 0 } });
  await expect.poll(cells).toHaveLength(6);
  await press('monitoring.axis.after');
  await expect.poll(cells).toHaveLength(8);
  // On a slow connection, a second tap adds no other column.
  let respond = () => {};
  cloud.fail('PUT monitoring/:id', { late: new Promise<void>((resolve) => (respond = resolve)) });
  await tap('monitoring.add-column');
  await tap('monitoring.add-column');
  await step(respond);
  await expect.poll(cells).toHaveLength(10);
  expect(sentChanges().slice(-2)).toEqual([3, 4].map((order) => ({ columns: { count: 1, order } })));

  await choose('monitoring.table.delete');
  await press('monitoring.confirm.delete');
  await expect.poll(() => texts('[role=status]')).toEqual(['There are no tables yet']);
  await choose('monitoring.table.create');
  await type(document.querySelector('[data-testid="monitoring.dialog.text"]')!, 'House');
  await press('monitoring.dialog.apply');
  await expect.poll(cells).toHaveLength(9);
  expect(texts('h1')).toEqual(['House']);
  expect(navigator.entries).toHaveLength(1);
});

test('the first table is selected after another phone has deleted the selected one', async () => {
  const { hub } = await open();
  const monitoring = new Monitoring(hub.lists);
  onTestFinished(() => monitoring.close());
  monitoring.open();
  await monitoring.tables.create('House');
  expect(monitoring.table!.id).toBe(1);
  await new TableList(hub.lists.feeds, hub.lists.services.newCabinet).delete(1);
  await monitoring.tables.reload();
  expect([monitoring.table!.id, monitoring.name]).toEqual([2, 'House']);
});

test('a list that cannot be loaded offers a retry', async () => {
  await open('GET monitoring');
  await expect.poll(() => texts('[data-testid="monitoring.retry"]')).toHaveLength(1);
  await press('monitoring.retry');
  await expect.poll(cells).toHaveLength(4);
});
