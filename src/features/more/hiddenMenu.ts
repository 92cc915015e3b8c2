import { makeAutoObservable } from 'mobx';

/** The hidden items of "More". Enough taps on the version show them, until the page is closed. */
export class HiddenMenu {
  private taps = 0;

  constructor(private readonly neededTaps: number) {
    makeAutoObservable<HiddenMenu, 'neededTaps'>(this, { neededTaps: false });
  }

  get isOpen(): boolean {
    return this.taps >= this.neededTaps;
  }

  tap(): void {
    this.taps++;
  }
}
