import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { FormatFailure } from '../api/errors';
import { definedMembers } from '../json/definedMembers';
import type { Json } from '../json/json';
import { readJsonPath } from '../json/read';
import type { Page, PageStart } from './pagedList';
import { contentOf, hasNextPage, type PageRequest, QueriedList } from './queriedList';

const pageSize = 50;
const day = 24 * 60 * 60 * 1000;

export interface TelemetryPoint {
  time: Date;
  /** Which of the object's measuring lines has reported. */
  line: number;
  value: number | undefined;
  status: number | undefined;
}

/** The points that were reported at one moment. */
export interface TelemetryRow {
  time: Date;
  points: TelemetryPoint[];
}

export interface Period {
  from: Date;
  to: Date;
}

export interface TelemetryQuery {
  /** A day before the end if undefined. */
  from?: Date;
  /** Now if undefined. */
  to?: Date;
  /** All lines if empty. */
  lines: readonly number[];
  isOldestFirst: boolean;
}

/** The measurements of one object, page by page. */
export class Telemetry extends QueriedList<TelemetryQuery, TelemetryPoint> {
  /** The time that the list covers. */
  period = periodOf({});

  constructor(
    private readonly objectId: number,
    private readonly request: PageRequest,
  ) {
    super({ lines: [], isOldestFirst: false });
    makeObservable(this, { period: observableRef, rows: computed });
  }

  get rows(): readonly TelemetryRow[] {
    const rows: TelemetryRow[] = [];
    for (const point of this.items) {
      const last = rows.at(-1);
      if (last?.time.getTime() === point.time.getTime()) last.points.push(point);
      else rows.push({ time: point.time, points: [point] });
    }
    return rows;
  }

  protected async fetch({ page }: PageStart): Promise<Page<TelemetryPoint>> {
    const { query } = this;
    // Further pages have the period of the first.
    if (page === 1) runInAction(() => (this.period = periodOf(query)));
    const { from, to } = this.period;
    const lines = query.lines.toSorted((one, other) => one - other);
    const params = definedMembers({
      object_id: this.objectId,
      order_by: 'created_at',
      order: query.isOldestFirst ? 'asc' : 'desc',
      page,
      per_page: pageSize,
      raraz: Math.floor(from.getTime() / 1000),
      end: Math.floor(to.getTime() / 1000),
      line_index: lines.length ? lines.join(',') : undefined,
    });
    const content = contentOf(await this.request(params));
    const items = (readJsonPath(['points'], content, 'list') ?? []).map(readPoint);
    return { items, hasMore: hasNextPage(content, page, items.length, pageSize) };
  }
}

function periodOf({ from, to = new Date() }: Partial<Period>): Period {
  return { from: from ?? new Date(to.getTime() - day), to };
}

function readPoint(point: Json): TelemetryPoint {
  const [time, line] = ['created_at', 'line_index'].map((key) => readJsonPath([key], point, 'number'));
  if (time === undefined || line === undefined) throw new FormatFailure('A point without time or line');
  return {
    time: new Date(Math.trunc(time) * 1000),
    line: Math.trunc(line),
    value: readJsonPath(['value'], point, 'number'),
    status: readJsonPath(['status'], point, 'integer'),
  };
}
