import { reaction } from 'mobx';
import { useContext, useEffect, useEffectEvent } from 'react';
import { useApp } from '../appContext';
import { EntryContext } from '../navigation/page';

/**
 * Reloads data that the cloud doesn't push when the view is shown or the app returns to the foreground, unless the user
 * has scrolled down by more than a screen.
 */
export function useRefreshOnReturn(refresh: () => void): void {
  const { foreground } = useApp();
  const entry = useContext(EntryContext);
  const refreshNearTop = useEffectEvent(() => {
    // Elements of hidden tabs have a `scrollTop` of 0.
    const scrollers = [...(entry?.element?.querySelectorAll('main') ?? [])];
    if (scrollers.every(({ scrollTop, clientHeight }) => scrollTop <= clientHeight)) refresh();
  });
  useEffect(
    () =>
      reaction(
        () => foreground.isActive,
        (isActive) => isActive && refreshNearTop(),
        { fireImmediately: true },
      ),
    [foreground],
  );
}
