import { onTestFinished, vi } from 'vitest';
import { step } from '../navigation/testStage';

type Tell = (entries: { isIntersecting: boolean }[]) => void;

/** Replaces `IntersectionObserver` for one test. The returned function reports all observed elements as visible. */
export function mockIntersections(): () => Promise<void> {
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
