import { onTestFinished, vi } from 'vitest';
import { step } from '../navigation/testStage';

type Tell = (entries: { isIntersecting: boolean }[]) => void;

/** For one test, nothing comes into sight by itself. What this gives brings everything there that waits for it. */
export function holdSight(): () => Promise<void> {
  const watched = new Set<Tell>();
  class Sight {
    constructor(private readonly tell: Tell) {}
    observe() {
      watched.add(this.tell);
    }
    disconnect() {
      watched.delete(this.tell);
    }
  }
  vi.stubGlobal('IntersectionObserver', Sight);
  onTestFinished(() => void vi.unstubAllGlobals());
  return () => step(() => [...watched].forEach((tell) => tell([{ isIntersecting: true }])));
}
