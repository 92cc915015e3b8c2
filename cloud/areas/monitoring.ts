/*
 * Keeps each account's monitoring tables and serves them as live documents, both the list and the
 * single table. A table has four collections: its own record, columns, rows and cells. Cells name
 * their column and row by id, while `order` holds the position of a line, so lines can move
 * without touching cells. There is one cell for each crossing: inserting lines adds cells, and
 * deleting lines takes theirs away. Requests are checked in full before the first change, so a
 * refused one leaves the table as it was.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { type Account, perAccount } from '../accounts';
import { allowOnly, requireFound, idsIn, pageOf, refuse } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { nextId, LiveDocument, serveLiveDocument } from '../liveDocuments';

type Axis = 'columns' | 'rows';
const axes = ['columns', 'rows'] as const;
/**
 * The members by which a cell names its column and its row.
 */
const idKeys = { columns: 'column_id', rows: 'row_id' } as const;

const tables = perAccount(
  ({ home }) => {
    const tablesById = new Map<number, LiveDocument>();
    const table = makeTable(1, 'Temperatures', { columns: 2, rows: 2 });
    // Relies on the cells of a new table having ids from 1. An object that the home lacks leaves
    // its own cell empty and doesn't shift the next: without 518, cells 1 and 3 are filled.
    [33, 518, 27].forEach((object_id, index) => {
      if (home.objects.has(object_id)) table.change('cells', [{ id: index + 1, object_id }]);
    });
    return tablesById.set(1, table);
  },
  () => new Map(),
);

/** Adds the table that a system had in the old cabinet. */
export function moveTables(user: Account, system: number) {
  const { objects } = user.home;
  // Takes at most four devices, as the 2 by 2 table below has four cells. With fewer devices the
  // last cells stay empty.
  const devices = [...objects.values()].filter((object) => object.parent_id === system).slice(0, 4);
  const id = nextId(tables(user).keys());
  const table = makeTable(id, `${String(objects.get(system)?.name)}, devices`, { columns: 2, rows: 2 });
  table.change(
    'cells',
    devices.map((object, index) => ({ id: index + 1, object_id: object.id! })),
  );
  tables(user).set(id, table);
}

/** The user's tables, whose cells show an object or a text. */
export function monitoring(cloud: Cloud) {
  const tableOf = ({ user, id }: Exchange) => requireFound(tables(user).get(id), 'tableNotFound');
  // A table's document has exactly one record in `tables`, added when the table is made, so the
  // first is the right one.
  const tableRecord = (table: LiveDocument) => [...table.records('tables').values()][0]!;

  serveLiveDocument(cloud, 'monitoring', ({ user, params }) => {
    // Without a text this is empty, and since each name includes the empty text, all tables match.
    const text = String(params.text ?? '').toLowerCase();
    const matches = [...tables(user).values()]
      .map(tableRecord)
      .filter(({ name }) => String(name).toLowerCase().includes(text));
    const { pageItems, pagination } = pageOf(matches, params);
    // The list is a document too, so it can be served in the same way as a table. It is built anew
    // at each call and holds only the records of one page.
    const document = new LiveDocument(['tables'], () => ({ pagination }));
    document.add('tables', pageItems);
    return document;
  });
  serveLiveDocument(cloud, 'monitoring/:id', tableOf);

  cloud.newCabinet('POST', 'monitoring', ({ user, params }) => {
    allowOnly(params, 'name', 'count');
    const { name, count } = params;
    // Both counts must be given and positive, so a table starts with at least one cell.
    if (typeof name !== 'string' || !isJsonMap(count) || !axes.every((axis) => isCount(count[axis])))
      return refuse('invalidParameters');
    const id = nextId(tables(user).keys());
    tables(user).set(id, makeTable(id, name, { columns: Number(count.columns), rows: Number(count.rows) }));
    return { id };
  });
  cloud.newCabinet('PUT', 'monitoring', ({ user, params }) => {
    allowOnly(params, 'id', 'name');
    const { id, name } = params;
    if (typeof name !== 'string' || !name.trim()) return refuse('invalidName');
    requireFound(tables(user).get(Number(id)), 'tableNotFound').change('tables', [{ id: id!, name }]);
    return {};
  });
  cloud.newCabinet('DELETE', 'monitoring', ({ user, params }) => {
    allowOnly(params, 'ids');
    // An id without a table is passed over, and the others are still deleted.
    for (const id of idsIn(params.ids)) tables(user).delete(id);
    return {};
  });

  cloud.newCabinet('PUT', 'monitoring/:id', (exchange) => {
    const table = tableOf(exchange);
    const [axis, insertion] = onlyParam(exchange.params, axes);
    if (!isJsonMap(insertion) || !isCount(insertion.count) || !Number.isInteger(insertion.order))
      return refuse('invalidParameters');
    insertLines(table, axis, Number(insertion.count), Number(insertion.order));
    return {};
  });
  cloud.newCabinet('PATCH', 'monitoring/:id', (exchange) => {
    const table = tableOf(exchange);
    const [section, changes] = onlyParam(exchange.params, [...axes, 'cells'] as const);
    // The names that a change must have, no more and no fewer, sorted and joined for the
    // comparison. Renaming a column thus also takes its `order`.
    const members = section === 'cells' ? 'description,id,object_id' : 'id,name,order';
    const isValid = (change: Json): change is JsonMap =>
      isJsonMap(change) &&
      Object.keys(change).toSorted().join() === members &&
      table.records(section).has(Number(change.id));
    if (!Array.isArray(changes) || !changes.every(isValid)) return refuse('invalidParameters');
    const { objects } = exchange.user.home;
    // Changes of columns and rows have no `object_id`, so the default lets them pass. In a cell,
    // null means that it shows no object.
    if (!changes.every(({ object_id: id = null }) => id === null || objects.has(Number(id))))
      return refuse('objectNotFound');
    table.change(section, changes);
    return {};
  });
  cloud.newCabinet('DELETE', 'monitoring/:id', (exchange) => {
    const table = tableOf(exchange);
    const [key, value] = onlyParam(exchange.params, ['column_ids', 'row_ids'] as const);
    const ids = idsIn(value);
    const axis = key === 'row_ids' ? 'rows' : 'columns';
    // Without this step, cells would name lines that are gone. With row_ids [2], each cell whose
    // `row_id` is 2 is deleted. A map allows deleting entries while it is gone through.
    for (const cell of table.records('cells').values())
      if (ids.includes(Number(cell[idKeys[axis]]))) table.records('cells').delete(Number(cell.id));
    table.remove({ [axis]: ids });
    return {};
  });
}

/**
 * Refuses a missing value, zero, negative numbers, fractions and numbers given as text.
 */
const isCount = (value?: Json) => Number.isInteger(value) && Number(value) > 0;

/** The only parameter of a request, with its name. */
function onlyParam<T extends string>(params: JsonMap, names: readonly T[]): [name: T, value: Json] {
  // Finds the first known name and then requires that nothing else was sent, so a request with
  // both columns and rows is refused and not half carried out.
  const name = names.find((one) => params[one] !== undefined);
  if (!name || Object.keys(params).length !== 1) throw refuse('invalidParameters');
  return [name, params[name]!];
}

/**
 * Columns are inserted first and bring no cells, as there are no rows to cross yet. The rows then
 * bring them all: for 2 by 2, none in the first step and four in the second.
 */
function makeTable(id: number, name: string, count: Record<Axis, number>): LiveDocument {
  const table = new LiveDocument(['tables', 'columns', 'rows', 'cells']);
  table.add('tables', [{ id, name }]);
  for (const axis of axes) insertLines(table, axis, count[axis], 0);
  return table;
}

/** Inserts columns or rows at a position, with a cell for each crossing. */
function insertLines(table: LiveDocument, axis: Axis, count: number, order: number) {
  const records = table.records(axis);
  // Makes room by moving the lines from the position on. Inserting 2 at order 1 into lines with
  // the orders 0, 1 and 2 turns these into 0, 3 and 4, and the new lines take 1 and 2.
  const laterRecords = [...records.values()].filter((record) => Number(record.order) >= order);
  table.change(
    axis,
    laterRecords.map((record) => ({ id: record.id!, order: Number(record.order) + count })),
  );
  const firstId = nextId(records.keys());
  const added = Array.from({ length: count }, (_, index) => ({ id: firstId + index, name: '', order: order + index }));
  table.add(axis, added);
  const otherAxis: Axis = axis === 'rows' ? 'columns' : 'rows';
  // Read once and then counted up, because the new cells are added only at the end and asking
  // again would give the same id.
  let id = nextId(table.records('cells').keys());
  const cells = added.flatMap((record) =>
    [...table.records(otherAxis).keys()].map((other) => ({
      id: id++,
      [idKeys[axis]]: record.id,
      [idKeys[otherAxis]]: other,
      object_id: null,
      description: '',
    })),
  );
  if (cells.length) table.add('cells', cells);
}
