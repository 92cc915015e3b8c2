import { action, makeObservable, observableRef } from 'mobx';

/** The lines that the user has hidden. All charts of an object share them. */
export class HiddenLines {
  /** Undefined until the user makes a choice; until then, the chart's rules decide. */
  chosenLines: ReadonlySet<number> | undefined = undefined;

  constructor(private readonly save?: (lines: Set<number>) => void) {
    makeObservable(this, { chosenLines: observableRef, choose: action, restore: action });
  }

  /** Takes over the stored lines, unless the user was quicker. */
  restore(lines: ReadonlySet<number> | undefined): void {
    this.chosenLines ??= lines;
  }

  choose(lines: Set<number>): void {
    this.chosenLines = lines;
    this.save?.(lines);
  }
}
