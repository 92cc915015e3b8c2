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
  private reportedValue: T;
  /** The invalid value for which "Back" last kept the editor open. */
  private refusedValue: { value: T } | undefined;
  private reportTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: EditingOptions<T>) {
    this.reportedValue = options.read();
  }

  get hasSaveButton(): boolean {
    return !this.options.onChange && !this.options.onBack;
  }

  /** Reports a live editor's value, at once or debounced. */
  reportChange(isDebounced = false): void {
    clearTimeout(this.reportTimer);
    if (isDebounced) this.reportTimer = setTimeout(() => this.report(), reportDelay);
    else this.report();
  }

  /** Reports pending changes, unless they are invalid. Text that is still being typed stays in its field. */
  pause(): void {
    if (this.reportTimer !== undefined || (this.options.onBack && this.isValid)) this.reportChange();
  }

  save(): void {
    this.options.endTyping?.();
    if (this.isValid) this.options.close(this.options.read());
  }

  /** Closes the editor. An invalid value keeps it open once; going back again discards the value. */
  back(): void {
    const { endTyping, onBack, read, close } = this.options;
    endTyping?.();
    this.pause();
    const value = read();
    const isReported = compareStructural(value, this.reportedValue);
    const isRefusedAgain = !!this.refusedValue && compareStructural(value, this.refusedValue.value);
    if (!onBack || isReported || isRefusedAgain) close();
    else this.refusedValue = { value };
  }

  private get isValid(): boolean {
    return this.options.isValid?.() ?? true;
  }

  private report(): void {
    this.reportTimer = undefined;
    const { onChange, onBack, read } = this.options;
    const value = read();
    if (compareStructural(value, this.reportedValue)) return;
    this.reportedValue = value;
    (onChange ?? onBack)?.(value);
  }
}
