import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import type { Json } from '../json/json';
import type { ObjectRecord } from '../model/old/records/objectRecord';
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

/** The state that all charts share. Their code is lazy-loaded by the pages that call `periodChart` and `liveChart`. */
export class Charts {
  /** The stream that all live charts share; created by the first of them. */
  graphs: LiveGraphs | undefined = undefined;
  private readonly hiddenLines = new Map<number, HiddenLines>();

  constructor(readonly services: ChartServices) {}

  /** The consumption that a meter of the old cabinet has counted in the last `minutes`, and its cost. */
  async expenses(meter: ObjectRecord, minutes: number): Promise<{ used?: number; cost?: number }> {
    const params = { object_id: meter.id, period: minutes };
    const path = 'v1/task/counter_expenses';
    const response = await this.services.oldCabinet.legacyRequest(path, { params, version: 1, quiet: true });
    return { used: numberFrom(response.period_expense), cost: numberFrom(response.period_price) };
  }

  /** Shared by all charts of the object. */
  hiddenLinesOf(id: number): HiddenLines {
    const existingLines = this.hiddenLines.get(id);
    if (existingLines) return existingLines;
    const { chartChoices } = this.services;
    const hidden = new HiddenLines((lines) => void chartChoices.hideLines(id, lines));
    this.hiddenLines.set(id, hidden);
    void chartChoices.hiddenLines(id).then((lines) => hidden.restore(lines));
    return hidden;
  }
}

/** The cloud sends some numbers as strings. */
function numberFrom(value: Json | undefined): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}
