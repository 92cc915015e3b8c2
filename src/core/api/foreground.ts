import { makeAutoObservable, reaction, when } from 'mobx';
import type { Lifecycle } from '../../platform/lifecycle';

/** Whether the app may send now: only while it is in front. */
export class Foreground {
  isActive: boolean;
  private kept = 0;

  constructor(lifecycle: Lifecycle) {
    this.isActive = lifecycle.isActive;
    makeAutoObservable<Foreground, 'kept'>(this, { kept: false });
    reaction(
      () => lifecycle.isActive,
      (isActive) => this.follow(isActive),
    );
  }

  /** A system prompt or an update is in front, which is no pause. The result ends it. */
  keepActive(): () => void {
    this.kept++;
    let isOver = false;
    return () => {
      if (!isOver) this.kept--;
      isOver = true;
    };
  }

  /** Fails when the app hasn't come back in time. */
  async whenActive(limitMs?: number): Promise<void> {
    await when(() => this.isActive, { timeout: limitMs });
  }

  private follow(isActive: boolean) {
    if (isActive || !this.kept) this.isActive = isActive;
  }
}
