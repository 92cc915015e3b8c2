// Nothing yet.
import type { OldCabinetClient } from '../../api/oldCabinet';
import type { ObjectHolder } from '../../objects/objectHolder';
import type { ChartPoint } from '../series';

/** A period by its place in `intervalPresets`, or days of the user's own. */
export type HistoryTime = { scale: number } | { from: Date; to: Date };

/** What the legend says of one line at a moment, or of its latest value. */
export interface HistoryEntry {
  id: string;
  name: string;
  /** A value with its unit, or a state in words. */
  text: string;
  /** Why there is no value, such as "No data (E17)". */
  note?: string;
  colours: readonly string[];
  isStates: boolean;
  isHidden: boolean;
}

/** A line as a plot takes it. */
export interface HistoryPlotLine {
  points: readonly ChartPoint[];
  /** The place of its scale in `scales`. */
  scale: number;
  colour: string;
  colourAt?: (point: ChartPoint) => string | undefined;
  isStepped?: boolean;
  fill?: number;
}

export interface HistoryScale {
  min: number;
  max: number;
  step: number;
  unit?: string;
  pane: 0 | 1;
}

/** The states of one line, between two parts of the plot's height. */
export interface HistoryStrip {
  spans: readonly { from: number; to: number; colour: string }[];
  low: number;
  high: number;
}

/**
 * What an object of the old cabinet has recorded. Its kind decides the lines, the request and how often it is asked
 * again. All times are the controller's wall clock, written as if it were UTC.
 */
export class OldHistory {
  from = 0;
  to = 0;
  time: HistoryTime = { scale: 0 };
  /** A failed load keeps what is drawn. */
  state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';
  isLoadingEarlier = false;
  /** Small cards have six periods and no full screen. */
  isSmall = false;
  /** Counts the times chosen: with each, a plot begins afresh. */
  version = 0;
  /** What is drawn; hidden lines are left out. */
  lines: readonly HistoryPlotLine[] = [];
  scales: readonly HistoryScale[] = [];
  strips: readonly HistoryStrip[] = [];

  constructor(
    readonly oldCabinet: OldCabinetClient,
    readonly holder: ObjectHolder,
    readonly meter?: 'energy' | 'power',
  ) {}

  /** Loads, and goes on with what is new until it is closed. */
  open(): void {}

  close(): void {}

  /** Loads it; the cloud remembers a scale for the object. */
  choose(_time: HistoryTime): void {}

  load(): Promise<void> {
    return Promise.resolve();
  }

  loadEarlier(): Promise<void> {
    return Promise.resolve();
  }

  legendAt(_moment?: number): readonly HistoryEntry[] {
    return [];
  }

  toggle(_id: string): void {}
}
