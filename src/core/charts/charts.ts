import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { Json } from '../json/json';
import type { ObjectRecord } from '../model/records/objectRecord';
import type { CloudObject } from '../objects/cloudObject';
import type { Streams } from '../realtime/eventStream';
import type { ChartChoices } from '../settings/chartChoices';
import { type ChartLines, HiddenLines } from './chart';
import { LiveGraphs } from './liveGraphs';
import { LiveHistory, type LiveSelection } from './liveHistory';
import { PeriodHistory } from './periodHistory';

interface ChartServices {
  newCabinet: Pick<NewCabinetClient, 'v3Call'>;
  oldCabinet: OldCabinetClient;
  streams: Pick<Streams, 'open'>;
  chartChoices: ChartChoices;
}

/** The charts of objects, all over one stream. */
export class Charts {
  private readonly hidden = new Map<number, HiddenLines>();
  private readonly graphs: LiveGraphs;

  constructor(private readonly services: ChartServices) {
    this.graphs = new LiveGraphs(services.streams);
  }

  /** With `lines`, the object is that of the first one. */
  period(object: CloudObject, lines?: ChartLines): PeriodHistory {
    const hidden = lines ? new HiddenLines() : this.hiddenOf(object.id);
    return new PeriodHistory(this.services.newCabinet, object, lines, hidden);
  }

  live(object: CloudObject, only?: LiveSelection): LiveHistory {
    return new LiveHistory(this.graphs, object, only, only ? new HiddenLines() : this.hiddenOf(object.id));
  }

  /** What a meter of the old cabinet has counted in so many minutes up to now, and what that costs. */
  async expenses(meter: ObjectRecord, minutes: number): Promise<{ used?: number; cost?: number }> {
    const params = { object_id: meter.id, period: minutes };
    const path = 'v1/task/counter_expenses';
    const answer = await this.services.oldCabinet.legacyRequest(path, { params, version: 1, quiet: true });
    return { used: numberFrom(answer.period_expense), cost: numberFrom(answer.period_price) };
  }

  private hiddenOf(id: number): HiddenLines {
    const known = this.hidden.get(id);
    if (known) return known;
    const { chartChoices } = this.services;
    const hidden = new HiddenLines((lines) => void chartChoices.hideLines(id, lines));
    this.hidden.set(id, hidden);
    void chartChoices.hiddenLines(id).then((lines) => hidden.remember(lines));
    return hidden;
  }
}

/** The cloud writes some numbers as texts. */
function numberFrom(value: Json | undefined): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}
