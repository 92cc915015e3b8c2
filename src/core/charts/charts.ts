import type { NewCabinetClient } from '../api/newCabinet';
import type { Streams } from '../realtime/eventStream';
import type { ChartChoices } from '../settings/chartChoices';
import { HiddenLines } from './hiddenLines';
import type { LiveGraphs } from './liveGraphs';

interface ChartServices {
  newCabinet: Pick<NewCabinetClient, 'v3Call'>;
  streams: Pick<Streams, 'open'>;
  chartChoices: ChartChoices;
}

/** The state that all charts share. Their code is lazy-loaded by the pages that call `periodChart` and `liveChart`. */
export class Charts {
  /** The stream that all live charts share; created by the first of them. */
  graphs: LiveGraphs | undefined = undefined;
  private readonly hiddenLines = new Map<number, HiddenLines>();

  constructor(readonly services: ChartServices) {}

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
