import { makeAutoObservable } from 'mobx';

export interface Notice {
  title: string;
  details?: string;
  tone: 'error' | 'success' | 'warning' | 'neutral';
}

/** The one short message over all pages; a new one replaces the old. */
export class Notices {
  current: (Notice & { seconds: number; number: number }) | undefined = undefined;
  private count = 0;

  constructor() {
    makeAutoObservable<Notices, 'count'>(this, { count: false });
  }

  show(notice: Notice, seconds = 2): void {
    this.current = { ...notice, seconds, number: ++this.count };
  }

  hide(): void {
    this.current = undefined;
  }
}
