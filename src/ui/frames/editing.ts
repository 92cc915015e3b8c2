import { compareStructural } from 'mobx';

interface EditingOptions<T> {
  read: () => T;
  /** Marks what is wrong, and tells whether nothing is. */
  check?: () => boolean;
  /** With it the editor is live: it reports while the user edits. */
  onChange?: (value: T) => void;
  /** "Back" hands over what has changed. Without it, and when not live, there is a "Save" button. */
  savesOnBack?: boolean;
  close: (value?: T) => void;
}

const pause = 700;

/** The rule for leaving an editor: hand the value over, stay with what is wrong, or change nothing. */
export class Editing<T> {
  private last: T;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: EditingOptions<T>) {
    this.last = options.read();
  }

  get hasSaveButton(): boolean {
    return !this.options.onChange && !this.options.savesOnBack;
  }

  /** A live editor reports now, or once the user has paused. */
  changed(wait = false): void {
    clearTimeout(this.timer);
    if (wait) this.timer = setTimeout(() => this.report(), pause);
    else this.report();
  }

  /** What is still unreported when the editor goes. */
  flush(): void {
    if (this.timer !== undefined) this.changed();
  }

  save(): void {
    if (this.isRight()) this.options.close(this.options.read());
  }

  back(): void {
    const { savesOnBack, onChange, read, close } = this.options;
    this.flush();
    if (!savesOnBack || onChange) return close();
    const isRight = this.isRight();
    const value = read();
    if (compareStructural(value, this.last)) close();
    else if (isRight) close(value);
  }

  private isRight(): boolean {
    return this.options.check?.() ?? true;
  }

  private report(): void {
    this.timer = undefined;
    const { onChange, read } = this.options;
    const value = read();
    if (!onChange || compareStructural(value, this.last)) return;
    this.last = value;
    onChange(value);
  }
}
