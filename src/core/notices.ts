import { makeAutoObservable, observableRef } from 'mobx';

export interface Notice {
  title: string;
  details?: string;
  tone: 'error' | 'success' | 'warning' | 'neutral';
  onTap?: () => void;
}

/** The one short message over all pages; a new one replaces the old. The view that shows it hides it in time. */
export class Notices {
  current: (Notice & { seconds: number }) | undefined = undefined;

  constructor() {
    makeAutoObservable(this, { current: observableRef });
  }

  show(notice: Notice, seconds = secondsFor(notice)): void {
    this.current = { ...notice, seconds };
  }

  hide(): void {
    this.current = undefined;
  }
}

/** Failures stay long enough to be read. */
const secondsFor = ({ title, tone }: Notice) => (tone === 'error' ? Math.min(2 + title.length / 15, 10) : 2);
