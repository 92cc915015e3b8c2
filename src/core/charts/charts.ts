import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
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
