import { reaction } from 'mobx';
import type { Foreground } from '../api/foreground';

const waitLimit = 3_000;

/** The wait for a full copy after the app was in the background. Until then, changes of others may be missing. */
export class FreshCopy {
  /** Pending from the moment the app is put away until the copy has come, or for 3 s after the return. */
  awaited: Promise<void> | undefined;
  private stopWaiting = () => {};
  private readonly stopWatching: () => void;

  constructor(
    private readonly foreground: Foreground,
    private readonly onEnd: () => void,
  ) {
    this.stopWatching = reaction(
      () => foreground.isActive,
      (isActive) => isActive || this.begin(),
    );
  }

  /** Called when the copy has come. */
  end(): void {
    if (!this.awaited) return;
    this.stopWaiting();
    this.awaited = undefined;
    this.onEnd();
  }

  close(): void {
    this.stopWatching();
    this.stopWaiting();
  }

  private begin(): void {
    const stopLimit = this.foreground.limit(waitLimit, () => this.end());
    const stopListening = this.foreground.beforePause(() => this.end());
    this.awaited = new Promise((resolve) => {
      this.stopWaiting = () => {
        stopLimit();
        stopListening();
        resolve();
      };
    });
  }
}
