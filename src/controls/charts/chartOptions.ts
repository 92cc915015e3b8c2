import { makeAutoObservable } from 'mobx';

/** What the user has switched on. A chart and its full screen share one. */
export class ChartOptions {
  /** The room between lowest and highest values. */
  hasBand = false;
  hasAverage = false;
  hasSummary = false;
  isOnlyNotable = false;

  constructor() {
    makeAutoObservable(this);
  }

  toggle(name: Exclude<keyof ChartOptions, 'toggle'>): void {
    this[name] = !this[name];
  }
}
