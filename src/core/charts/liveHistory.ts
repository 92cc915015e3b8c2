// Nothing yet.
import type { CloudObject } from '../objects/cloudObject';
import { Chart, type HiddenLines } from './chart';
import type { ChartPoint, StateSpan } from './series';

/** Only these lines, over so many milliseconds: what a tile draws. */
export interface LiveSelection {
  lines: number[];
  window: number;
}

/** A chart that goes on by itself while it is open. */
export class LiveHistory extends Chart {
  /** "loading" until anything has come; "failed" when nothing has come for 20 seconds. */
  readonly state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';

  constructor(object: CloudObject, only?: LiveSelection, hidden?: HiddenLines) {
    super(object, undefined, hidden);
    this.window = only?.window ?? 3_600_000;
  }

  /** How much time it shows, in milliseconds. */
  readonly window: number;

  get from(): number {
    return this.to - this.window;
  }

  /** Now; it moves on as far as the eye can see it. */
  get to(): number {
    return Date.now();
  }

  points(_line: number): readonly ChartPoint[] {
    return [];
  }

  spans(_line: number): readonly StateSpan[] {
    return [];
  }

  /** On show. Whoever covers it, closes it: its lines leave the stream. */
  open(): void {}

  close(): void {}

  retry(): void {}
}
