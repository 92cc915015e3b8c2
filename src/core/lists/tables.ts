import { makeObservable, observableRef, runInAction } from 'mobx';
import { rethrowAsDoubt } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { reloadAndRethrow } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds, FeedSource } from './feeds';
import { hasMorePages } from './listRequest';
import { LiveList } from './liveList';
import { integerIn, RecordContent } from './recordContent';

const recordsPerPage = 25;
const newTableSize = { columns: 3, rows: 3 };

type Cabinet = Pick<NewCabinetClient, 'v3Call'>;

const textIn = (record: JsonMap, key: string) => readJsonPath([key], record, 'text') ?? '';

export interface NamedRecord {
  id: number;
  name: string;
}

/** The account's monitoring tables, or its projects, without their contents. */
export class RecordList extends LiveList<NamedRecord> {
  private readonly content: RecordContent;

  constructor(
    feeds: Feeds,
    private readonly kind: 'monitoring' | 'projects',
  ) {
    super(feeds, {}, recordsPerPage);
    this.content = new RecordContent([kind === 'monitoring' ? 'tables' : 'projects']);
  }

  protected source(query: JsonMap): FeedSource {
    return { path: this.kind, query: this.kind === 'monitoring' ? query : {} };
  }

  protected apply(type: string, body: JsonMap): void {
    if (!this.content.apply(type, body)) return;
    const records = this.content.records(this.kind === 'monitoring' ? 'tables' : 'projects');
    const items = Array.from(records, ([id, json]) => ({ id, name: textIn(json, 'name') }));
    this.publish(items, type === 'create' ? (hasMorePages(body) ?? false) : this.hasMore);
  }
}

/** The account's monitoring tables, which the user can create, rename and delete. */
export class TableList extends RecordList {
  constructor(
    feeds: Feeds,
    private readonly newCabinet: Cabinet,
  ) {
    super(feeds, 'monitoring');
  }

  create(name: string): Promise<void> {
    return this.change('POST', { name, count: newTableSize }).catch(rethrowAsDoubt);
  }

  rename(id: number, name: string): Promise<void> {
    return this.change('PUT', { id, name });
  }

  delete(id: number): Promise<void> {
    return this.change('DELETE', { ids: [id] });
  }

  private async change(method: string, params: JsonMap): Promise<void> {
    await this.newCabinet.v3Call('monitoring', method, params).catch(reloadAndRethrow(() => this.reload()));
    await this.reload();
  }
}

/** The account's projects, which the user can copy and delete. After a change, even a failed one, the list reloads. */
export class ProjectList extends RecordList {
  constructor(
    feeds: Feeds,
    private readonly newCabinet: Cabinet,
  ) {
    super(feeds, 'projects');
  }

  async delete(ids: number[]): Promise<void> {
    await this.newCabinet.v3Call('projects', 'DELETE', { ids }).finally(() => void this.reload());
  }

  async copy(id: number): Promise<void> {
    const request = this.newCabinet.v3Call('projects/copy', 'POST', { id }).catch(rethrowAsDoubt);
    await request.finally(() => void this.reload());
  }
}

/** A row or a column. */
export interface Axis {
  id: number;
  name: string;
  order: number;
}
export type AxisKind = 'rows' | 'columns';

export interface Cell {
  id: number;
  object: CloudObject | undefined;
  /** Shown if there is no object. */
  text: string;
}

/** One monitoring table. Its items are the objects in its cells, row by row. */
export class MonitoringTable extends LiveList<CloudObject> {
  name = '';
  rows: readonly Axis[] = [];
  columns: readonly Axis[] = [];
  private cells: ReadonlyMap<string, Cell> = new Map();
  private readonly content = new RecordContent(['tables', 'rows', 'columns', 'cells'], true);

  constructor(
    feeds: Feeds,
    readonly id: number,
    private readonly newCabinet: Cabinet,
  ) {
    super(feeds, {}, Infinity);
    makeObservable<MonitoringTable, 'cells'>(this, {
      name: observableRef,
      rows: observableRef,
      columns: observableRef,
      cells: observableRef,
    });
  }

  cellAt(row: Axis, column: Axis): Cell | undefined {
    return this.cells.get(`${row.id}:${column.id}`);
  }

  /** The current place of a row or column, which may have moved since the user chose it. */
  orderOf(kind: AxisKind, { id, order }: Axis): number {
    return this[kind].find((axis) => axis.id === id)?.order ?? order;
  }

  /** At the end unless a place is given. */
  async insert(kind: AxisKind, order = 1 + Math.max(-1, ...this[kind].map((axis) => axis.order))): Promise<void> {
    await this.send('PUT', { [kind]: { count: 1, order } }).catch(rethrowAsDoubt);
  }

  async rename(kind: AxisKind, axis: Axis, name: string): Promise<void> {
    await this.send('PATCH', { [kind]: [{ id: axis.id, name, order: this.orderOf(kind, axis) }] });
  }

  async remove(kind: AxisKind, { id }: Axis): Promise<void> {
    await this.send('DELETE', { [kind === 'rows' ? 'row_ids' : 'column_ids']: [id] });
  }

  /** Puts an object or a text into a cell, or empties it. It shows at once, and is undone if the cloud refuses. */
  async fill({ id }: Cell, { objectId, text = '' }: { objectId?: number; text?: string }): Promise<void> {
    const record = this.content.records('cells').get(id);
    if (!record) return;
    const { object_id: oldObject = null, description: oldText = '' } = record;
    const newMembers: JsonMap = { object_id: objectId ?? null, description: text };
    this.change(record, newMembers);
    try {
      await this.send('PATCH', { cells: [{ id, ...newMembers }] });
    } catch (failure) {
      if (record.object_id === newMembers.object_id && record.description === text) {
        this.change(record, { object_id: oldObject, description: oldText });
        // The old text may be an earlier change that was refused too.
        void this.reload();
      }
      throw failure;
    }
  }

  protected source(): FeedSource {
    return { path: `monitoring/${this.id}/` };
  }

  protected apply(type: string, body: JsonMap): void {
    if (!this.content.apply(type, body.table ? { tables: body.table, ...body } : body)) return;
    if (type === 'remove') this.dropCells(body);
    this.arrange();
  }

  /** New rows and columns can get the ids of deleted ones. */
  private dropCells(removed: JsonMap) {
    const cells = this.content.records('cells');
    const dropCellsOf = (kind: AxisKind, idKey: string) => {
      const removedIds = readJsonPath([kind], removed, 'integers') ?? [];
      for (const [id, cell] of cells) if (removedIds.includes(integerIn(cell, idKey) ?? -1)) cells.delete(id);
    };
    dropCellsOf('rows', 'row_id');
    dropCellsOf('columns', 'column_id');
  }

  private async send(method: string, params: JsonMap): Promise<void> {
    await this.newCabinet.v3Call(`monitoring/${this.id}/`, method, params);
  }

  private change(record: JsonMap, members: JsonMap) {
    runInAction(() => {
      Object.assign(record, members);
      this.arrange();
    });
  }

  private arrange() {
    const [tableRecord] = this.content.records('tables').values();
    if (tableRecord) this.name = textIn(tableRecord, 'name');
    this.rows = this.axesOf('rows');
    this.columns = this.axesOf('columns');
    const objects = new Map(this.content.objects.map((object) => [object.id, object]));
    const cells = new Map<string, Cell>();
    for (const [id, record] of this.content.records('cells')) {
      const object = objects.get(integerIn(record, 'object_id') ?? -1);
      const place = `${integerIn(record, 'row_id')}:${integerIn(record, 'column_id')}`;
      cells.set(place, { id, object, text: textIn(record, 'description') });
    }
    this.cells = cells;
    const shownObjects = this.rows.flatMap((row) => this.columns.map((column) => this.cellAt(row, column)?.object));
    this.publish(
      shownObjects.filter((object) => object !== undefined),
      false,
    );
  }

  private axesOf(kind: AxisKind): Axis[] {
    const records = Array.from(this.content.records(kind), ([id, record]) => ({
      id,
      name: textIn(record, 'name'),
      order: integerIn(record, 'order') ?? 0,
    }));
    return records.toSorted((one, other) => one.order - other.order || one.id - other.id);
  }
}
