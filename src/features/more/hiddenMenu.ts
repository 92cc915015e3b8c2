import { makeAutoObservable } from 'mobx';

/** The hidden items of "More". Enough taps on the version show them, until the page is closed. */
export class HiddenMenu {
  private taps = 0;

  constructor(private readonly needed: number) {
    makeAutoObservable<HiddenMenu, 'needed'>(this, { needed: false });
  }

  get isOpen(): boolean {
    return this.taps >= this.needed;
  }

  tap(): void {
    this.taps++;
  }
}
