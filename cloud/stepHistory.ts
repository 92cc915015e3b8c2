const minute = 60_000;
const day = 24 * 60 * minute;

/** The history of a state or a setting, which holds until it changes. Earlier values come from `usualValueAt`. */
export class StepHistory {
  private readonly createdAt = Date.now();
  private readonly changes: { time: number; value: number | undefined }[] = [];
  private initialSince?: number;

  constructor(
    private readonly initialValue: number | undefined,
    private readonly usualValueAt: (time: number) => number | undefined,
  ) {}

  record(value: number | undefined) {
    const lastChange = this.changes.at(-1) ?? { value: this.initialValue };
    if (lastChange.value !== value) this.changes.push({ time: Date.now(), value });
  }

  valueAt(time: number): number | undefined {
    const lastChange = this.changes.findLast((change) => change.time <= time);
    if (lastChange) return lastChange.value;
    return time >= this.findInitialSince() ? this.initialValue : this.usualValueAt(time);
  }

  changesIn(from: number, to: number): number[] {
    return this.changes.map(({ time }) => time).filter((time) => time > from && time < to);
  }

  /** When the first value began: at the latest change of `usualValueAt` before this history was created. */
  private findInitialSince(): number {
    if (this.initialSince !== undefined) return this.initialSince;
    const usualValue = this.usualValueAt(this.createdAt);
    let begin = this.createdAt;
    while (this.createdAt - begin < day && this.usualValueAt(begin) === usualValue) begin -= minute;
    while (this.usualValueAt(begin) !== usualValue) begin += 1000;
    return (this.initialSince = begin);
  }
}
