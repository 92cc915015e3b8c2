import { compareStructural } from 'mobx';

interface EditingOptions<T> {
  read: () => T;
  /** Commits the text being typed, or marks it as invalid. */
  endTyping?: () => void;
  /** Whether no field is marked as invalid. */
  isValid?: () => boolean;
  /** Makes the editor live: it is called while the user edits. */
  onChange?: (value: T) => void;
  /** Called with a changed value when the user goes back. Without it, and when not live, there is a "Save" button. */
  onBack?: (value: T) => void;
  close: (value?: T) => void;
}

const reportDelay = 700;

/** Handles leaving an editor: reports its value, discards it, or keeps the editor open if the value is invalid. */
export class Editing<T> {
  private last: T;
  /** The invalid value for which "Back" last kept the editor open. */
  private refused: { value: T } | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: EditingOptions<T>) {
    this.last = options.read();
  }

  get hasSaveButton(): boolean {
    return !this.options.onChange && !this.options.onBack;
  }

  /** Reports a live editor's value, at once or debounced. */
  changed(wait = false): void {
    clearTimeout(this.timer);
    if (wait) this.timer = setTimeout(() => this.report(), reportDelay);
    else this.report();
  }

  /** Reports pending changes, unless they are invalid. Text that is still being typed stays in its field. */
  pause(): void {
    if (this.timer !== undefined || (this.options.onBack && this.isRight)) this.changed();
  }

  save(): void {
    this.options.endTyping?.();
    if (this.isRight) this.options.close(this.options.read());
  }

  /** Closes the editor. An invalid value keeps it open once; going back again discards the value. */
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
    return this.options.isValid?.() ?? true;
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
