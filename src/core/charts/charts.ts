import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { Json } from '../json/json';
import type { ObjectRecord } from '../model/records/objectRecord';
import type { Streams } from '../realtime/eventStream';
import type { ChartChoices } from '../settings/chartChoices';
import { HiddenLines } from './hiddenLines';
import type { LiveGraphs } from './liveGraphs';

interface ChartServices {
  newCabinet: Pick<NewCabinetClient, 'v3Call'>;
  oldCabinet: OldCabinetClient;
  streams: Pick<Streams, 'open'>;
  chartChoices: ChartChoices;
}

/** What charts share. Their own code comes with the pages that show them: `periodChart` and `liveChart` make one. */
export class Charts {
  /** The one stream of all live charts, from the first of them on. */
  graphs: LiveGraphs | undefined = undefined;
  private readonly hidden = new Map<number, HiddenLines>();

  constructor(readonly services: ChartServices) {}

  /** What a meter of the old cabinet has counted in so many minutes up to now, and what that costs. */
  async expenses(meter: ObjectRecord, minutes: number): Promise<{ used?: number; cost?: number }> {
    const params = { object_id: meter.id, period: minutes };
    const path = 'v1/task/counter_expenses';
    const answer = await this.services.oldCabinet.legacyRequest(path, { params, version: 1, quiet: true });
    return { used: numberFrom(answer.period_expense), cost: numberFrom(answer.period_price) };
  }

  /** The same for all charts of an object. */
  hiddenOf(id: number): HiddenLines {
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
