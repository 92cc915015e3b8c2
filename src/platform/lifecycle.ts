import { action, observable } from 'mobx';

/** Whether the app is in front. Observable. */
export interface Lifecycle {
  readonly isActive: boolean;
}

/** The page's visibility; a phone's web view tells it too, and stays visible behind the biometric prompt. */
export function pageLifecycle(): Lifecycle {
  const isActive = () => document.visibilityState === 'visible';
  const state = observable({ isActive: isActive() });
  document.addEventListener(
    'visibilitychange',
    action(() => (state.isActive = isActive())),
  );
  return state;
}
