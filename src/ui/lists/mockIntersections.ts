import { onTestFinished, vi } from 'vitest';
import { step } from '../navigation/testStage';

type Callback = (entries: { isIntersecting: boolean }[]) => void;

/** Replaces `IntersectionObserver` for one test. The returned function reports all observed elements as visible. */
export function mockIntersections(): () => Promise<void> {
  const callbacks = new Set<Callback>();
  class MockObserver {
    constructor(private readonly callback: Callback) {}
    observe() {
      callbacks.add(this.callback);
    }
    disconnect() {
      callbacks.delete(this.callback);
    }
  }
  vi.stubGlobal('IntersectionObserver', MockObserver);
  onTestFinished(() => void vi.unstubAllGlobals());
  return () => step(() => [...callbacks].forEach((callback) => callback([{ isIntersecting: true }])));
}
