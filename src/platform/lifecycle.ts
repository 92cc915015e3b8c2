import { action, computed, observable, runInAction } from 'mobx';

/** Whether the app is in the foreground. Observable. */
export interface Lifecycle {
  readonly isActive: boolean;
  /** For background work: the app counts as in the foreground until the returned function is called. */
  keepActive?(): () => void;
}

/** Follows the page's visibility. A phone's web view reports it too, and stays visible behind the biometric prompt. */
export function pageLifecycle(): Lifecycle {
  const isVisible = () => document.visibilityState === 'visible';
  const state = observable({ isVisible: isVisible(), backgroundTasks: 0 });
  document.addEventListener(
    'visibilitychange',
    action(() => (state.isVisible = isVisible())),
  );
  const isActive = computed(() => state.isVisible || state.backgroundTasks > 0);
  return {
    get isActive() {
      return isActive.get();
    },
    keepActive() {
      runInAction(() => state.backgroundTasks++);
      let isOver = false;
      return () => {
        if (!isOver) runInAction(() => state.backgroundTasks--);
        isOver = true;
      };
    },
  };
}
