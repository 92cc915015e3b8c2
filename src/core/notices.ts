import { makeAutoObservable, observableRef } from 'mobx';

export interface Notice {
  title: string;
  details?: string;
  tone: 'error' | 'success' | 'warning' | 'neutral';
}

/** The one short message over all pages; a new one replaces the old. Whatever shows it hides it after its time. */
export class Notices {
  current: (Notice & { seconds: number }) | undefined = undefined;

  constructor() {
    makeAutoObservable(this, { current: observableRef });
  }

  show(notice: Notice, seconds = 2): void {
    this.current = { ...notice, seconds };
  }

  hide(): void {
    this.current = undefined;
  }
}
