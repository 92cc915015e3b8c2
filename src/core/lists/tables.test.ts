import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DoubtFailure, TimeoutFailure } from '../api/errors';
import { settle, versions } from '../realtime/testStreams';
import { type Axis, MonitoringTable, RecordList, TableList } from './tables';
import { startLists } from './testLists';

const orders = (axes: readonly Axis[]) => axes.map(({ order }) => order);
/** The id of the object in each cell, or its text. */
const shown = (table: MonitoringTable) =>
  table.rows.map((row) =>
    table.columns.map((column) => {
      const cell = table.cellAt(row, column);
      return cell?.object?.id ?? cell?.text;
    }),
  );

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(versions)('%s: tables are made, named, found and deleted', async (version) => {
  const { cloud, feeds, newCabinet } = startLists(version);
  const tables = new TableList(feeds, newCabinet);
  await tables.refresh();
  for (let i = 1; i <= 30; i++) await tables.create(`Table ${i}`);
  expect([tables.items.length, tables.hasMore]).toEqual([25, true]);
  await tables.loadMore();
  expect([tables.items.length, tables.hasMore]).toEqual([31, false]);
  await tables.rename(1, 'First');
  await tables.delete(2);
  expect(tables.items.slice(0, 2).map(({ id, name }) => [id, name])).toEqual([
    [1, 'First'],
    [3, 'Table 2'],
  ]);
  const call = newCabinet.v3Call.bind(newCabinet);
  const loseAnswer = () =>
    vi.spyOn(newCabinet, 'v3Call').mockImplementationOnce(async (...request) => {
      await call(...request);
      throw new TimeoutFailure(0);
    });
  loseAnswer();
  await expect(tables.create('Another')).rejects.toThrow(DoubtFailure);
  loseAnswer();
  await expect(tables.rename(1, 'Renamed though the answer got lost')).rejects.toThrow(TimeoutFailure);
  await settle();
  expect(tables.items[0]!.name).toBe('Renamed though the answer got lost');
  tables.setQuery({ search: 'table 30' });
  await settle();
  expect(tables.items.map(({ name }) => name)).toEqual(['Table 30']);
  const projects = new RecordList(feeds, 'projects');
  projects.setQuery({ search: 'not sent' });
  await projects.refresh();
  expect(projects.items.map(({ name }) => name)).toEqual(['Ground floor']);
  expect(cloud.missed).toEqual([]);
});

test.each(versions)('%s: a table follows its rows, columns, cells and objects', async (version) => {
  const { cloud, home, feeds, newCabinet } = startLists(version);
  const table = new MonitoringTable(feeds, 1, newCabinet);
  await table.refresh();
  expect([table.name, shown(table)]).toEqual([
    'Temperatures',
    [
      [33, 518],
      [27, ''],
    ],
  ]);
  expect(table.items.map(({ id }) => id)).toEqual([33, 518, 27]);
  home.set(33, 'state.value', 30);

  const first = table.rows[0]!;
  await table.insert('rows', 0);
  await table.insert('columns');
  await settle();
  expect([orders(table.rows), orders(table.columns)]).toEqual([
    [0, 1, 2],
    [0, 1, 2],
  ]);
  await table.rename('rows', first, 'House');
  await settle();
  expect(table.rows.map(({ name }) => name).indexOf('House')).toBe(1);
  await table.rename('rows', table.rows[0]!, 'Garden');
  const filling = table.fill(table.cellAt(table.rows[0]!, table.columns[2]!)!, { objectId: 91 });
  await filling;
  await settle();
  await table.fill(table.cellAt(table.rows[2]!, table.columns[1]!)!, { text: 'Note' });
  await settle();
  expect([table.rows[0]!.name, shown(table)]).toEqual([
    'Garden',
    [
      ['', '', 91],
      [33, 518, ''],
      [27, 'Note', ''],
    ],
  ]);
  expect(table.items.find(({ id }) => id === 33)!.valueAt('state.value')).toBe(30);

  cloud.fail('PATCH monitoring/:id', { status: 500 });
  const refused = table.fill(table.cellAt(table.rows[1]!, table.columns[0]!)!, { text: 'x' });
  expect(shown(table)[1]).toEqual(['x', 518, '']);
  await expect(refused).rejects.toMatchObject({ details: { http_status: 500 } });
  expect(shown(table)[1]).toEqual([33, 518, '']);
  const cell = table.cellAt(table.rows[1]!, table.columns[0]!)!;
  const bothRefused = ['x', 'y'].map((text) => {
    cloud.fail('PATCH monitoring/:id', { status: 500 });
    return table.fill(cell, { text });
  });
  await Promise.allSettled(bothRefused);
  await settle();
  expect(shown(table)[1]).toEqual([33, 518, '']);
  await table.remove('rows', table.rows[1]!);
  await table.remove('columns', table.columns[1]!);
  await settle();
  expect(shown(table)).toEqual([
    ['', 91],
    [27, ''],
  ]);
  expect(cloud.missed).toEqual([]);
});

test.each(versions)('%s: an update replaces the sections that it contains, and keeps the others', async (version) => {
  const { cloud, feeds, newCabinet } = startLists(version);
  const table = new MonitoringTable(feeds, 1, newCabinet);
  await table.refresh();
  const send = (type: string, body: string) => [...cloud.streams.open].at(-1)!.send(type, body);
  send('update', '{"tables":{},"rows":{"9":{"id":9,"order":2},"7":{"id":7},"3":{"id":3,"name":"c"}}}');
  await settle();
  expect([table.name, table.rows.map(({ id }) => id), table.columns.length]).toEqual(['Temperatures', [3, 7, 9], 2]);
  send('add', '{"rows":{"3":{"order":5},"x":{"order":1},"4":7}}');
  send('remove', '{"rows":["7",9,"x"]}');
  send('settings', '{"rows":{}}');
  await settle();
  expect(table.rows).toEqual([{ id: 3, name: 'c', order: 5 }]);
  const column = { id: 1, order: 0 };
  const note = { id: 8, row_id: 3, column_id: 1, description: 'Note' };
  send('add', JSON.stringify({ columns: { 1: column }, cells: { 8: note } }));
  await settle();
  expect(shown(table)).toEqual([['Note', undefined]]);
  send('remove', '{"columns":[1]}');
  send('add', JSON.stringify({ columns: { 1: column } }));
  await settle();
  expect(shown(table)).toEqual([[undefined, undefined]]);
  const cell = { id: 9, row_id: 3, column_id: table.columns[0]!.id, object_id: 91 };
  send('update', JSON.stringify({ cells: { 9: cell }, ...(version === 'v3' && { objects: { 91: { id: 91 } } }) }));
  await settle();
  expect(table.items.map(({ id }) => id)).toEqual([91]);
  send('update', '{"cells":[]}');
  await settle();
  expect(table.items).toEqual([]);
});
