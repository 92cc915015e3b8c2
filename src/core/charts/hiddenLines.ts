import { action, makeObservable, observableRef } from 'mobx';

/** The lines that the user has hidden. All charts of an object share them. */
export class HiddenLines {
  /** Undefined until the user makes a choice; until then, the chart's rules decide. */
  chosen: ReadonlySet<number> | undefined = undefined;

  constructor(private readonly save?: (lines: Set<number>) => void) {
    makeObservable(this, { chosen: observableRef, choose: action, remember: action });
  }

  /** Takes over the stored lines, unless the user was quicker. */
  remember(lines: ReadonlySet<number> | undefined): void {
    this.chosen ??= lines;
  }

  choose(lines: Set<number>): void {
    this.chosen = lines;
    this.save?.(lines);
  }
}
