import { action, computed, observable, runInAction } from 'mobx';

/** Whether the app is in front. Observable. */
export interface Lifecycle {
  readonly isActive: boolean;
  /** For work in the background: until the result is called, the app counts as in front. */
  wake?(): () => void;
}

/** The page's visibility; a phone's web view tells it too, and stays visible behind the biometric prompt. */
export function pageLifecycle(): Lifecycle {
  const isVisible = () => document.visibilityState === 'visible';
  const state = observable({ isVisible: isVisible(), work: 0 });
  document.addEventListener(
    'visibilitychange',
    action(() => (state.isVisible = isVisible())),
  );
  const isActive = computed(() => state.isVisible || state.work > 0);
  return {
    get isActive() {
      return isActive.get();
    },
    wake() {
      runInAction(() => state.work++);
      let isOver = false;
      return () => {
        if (!isOver) runInAction(() => state.work--);
        isOver = true;
      };
    },
  };
}
