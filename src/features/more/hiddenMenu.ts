import { makeAutoObservable } from 'mobx';

/** What only those see who know of it: enough taps on the version open it, until the menu is made anew. */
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
