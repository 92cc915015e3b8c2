import { compareStructural } from 'mobx';

interface EditingOptions<T> {
  read: () => T;
  /** Takes what is being typed, or marks it as wrong. */
  endTyping?: () => void;
  /** Whether nothing is marked. */
  isRight?: () => boolean;
  /** With it the editor is live: it reports while the user edits. */
  onChange?: (value: T) => void;
  /** Takes what has changed when the user goes back. Without it, and when not live, there is a "Save" button. */
  onBack?: (value: T) => void;
  close: (value?: T) => void;
}

const pause = 700;

/** The rule for leaving an editor: hand the value over, stay with what is wrong, or change nothing. */
export class Editing<T> {
  private last: T;
  /** What "Back" has stayed with, since it is wrong. */
  private refused: { value: T } | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: EditingOptions<T>) {
    this.last = options.read();
  }

  get hasSaveButton(): boolean {
    return !this.options.onChange && !this.options.onBack;
  }

  /** A live editor reports now, or once the user has paused. */
  changed(wait = false): void {
    clearTimeout(this.timer);
    if (wait) this.timer = setTimeout(() => this.report(), pause);
    else this.report();
  }

  /** Hands over what it still holds back, unless that is wrong. What is half typed stays in its field. */
  pause(): void {
    if (this.timer !== undefined || (this.options.onBack && this.isRight)) this.changed();
  }

  save(): void {
    this.options.endTyping?.();
    if (this.isRight) this.options.close(this.options.read());
  }

  /** The first time it stays with what is wrong; whoever goes back again means to drop it. */
  back(): void {
    const { endTyping, onBack, read, close } = this.options;
    endTyping?.();
    this.pause();
    const value = read();
    const { last, refused = { value: last } } = this;
    if (!onBack || compareStructural(value, last) || compareStructural(value, refused.value)) close();
    else this.refused = { value };
  }

  private get isRight(): boolean {
    return this.options.isRight?.() ?? true;
  }

  private report(): void {
    this.timer = undefined;
    const { onChange, onBack, read } = this.options;
    const value = read();
    if (compareStructural(value, this.last)) return;
    this.last = value;
    (onChange ?? onBack)?.(value);
  }
}
