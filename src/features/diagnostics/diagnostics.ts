import { makeAutoObservable, observableRef, reaction } from 'mobx';
import type { OperationLog, OperationRecord, OperationScope } from '../../core/log/operationLog';
import { filterRecords } from './records';

/** The operation log as its page shows it: paused, searched and filtered. */
export class Diagnostics {
  records: readonly OperationRecord[] = [];
  session = 0;
  totalBytes = 0;
  dropped = 0;
  isPaused = false;
  search = '';
  /** Counts the calls of `showRelated`. */
  relatedSearches = 0;
  scope: OperationScope | undefined = undefined;
  hasErrorsOnly = false;
  private unwatch?: () => void;

  constructor(private readonly log: OperationLog) {
    makeAutoObservable<Diagnostics, 'log' | 'unwatch'>(this, { records: observableRef, log: false, unwatch: false });
  }

  open(): void {
    this.refresh();
    this.unwatch = reaction(
      () => this.log.records,
      () => this.follow(),
    );
  }

  close(): void {
    this.unwatch?.();
  }

  /** Newest first. */
  get shownRecords(): readonly OperationRecord[] {
    return filterRecords(this.records, this);
  }

  setPaused(isPaused: boolean): void {
    this.isPaused = isPaused;
    if (!isPaused) this.refresh();
  }

  searchFor(text: string): void {
    this.search = text;
  }

  setScope(scope: OperationScope | undefined): void {
    this.scope = scope;
  }

  showErrorsOnly(isOn: boolean): void {
    this.hasErrorsOnly = isOn;
  }

  /** Shows all records of one operation. */
  showRelated(operationId: string): void {
    this.search = operationId;
    this.relatedSearches++;
    this.scope = undefined;
    this.hasErrorsOnly = false;
  }

  clear(): void {
    this.log.clear();
    this.refresh();
  }

  private follow(): void {
    if (this.log.session !== this.session) {
      this.search = '';
      this.isPaused = false;
    }
    if (!this.isPaused) this.refresh();
  }

  private refresh(): void {
    const { records, session, totalBytes, dropped } = this.log;
    Object.assign(this, { records, session, totalBytes, dropped });
  }
}
