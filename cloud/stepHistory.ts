const minute = 60_000;
const day = 24 * 60 * minute;

/** The history of a state or a setting, which holds until it changes. Earlier values come from `usual`. */
export class StepHistory {
  private readonly made = Date.now();
  private readonly changes: { time: number; value: number | undefined }[] = [];
  private begin?: number;

  constructor(
    private readonly first: number | undefined,
    private readonly usual: (time: number) => number | undefined,
  ) {}

  note(value: number | undefined) {
    const last = this.changes.at(-1) ?? { value: this.first };
    if (last.value !== value) this.changes.push({ time: Date.now(), value });
  }

  at(time: number): number | undefined {
    const last = this.changes.findLast((change) => change.time <= time);
    return last ? last.value : time >= this.since() ? this.first : this.usual(time);
  }

  changesIn(from: number, to: number): number[] {
    return this.changes.map(({ time }) => time).filter((time) => time > from && time < to);
  }

  /** When the first value began: at the latest change of `usual` before this history was created. */
  private since(): number {
    if (this.begin !== undefined) return this.begin;
    const last = this.usual(this.made);
    let begin = this.made;
    while (this.made - begin < day && this.usual(begin) === last) begin -= minute;
    while (this.usual(begin) !== last) begin += 1000;
    return (this.begin = begin);
  }
}
