import { makeAutoObservable } from 'mobx';

/** The display options of a chart, which its full screen shares. */
export class ChartOptions {
  /** The band between the lowest and highest values. */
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
