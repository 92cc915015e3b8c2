import { reaction } from 'mobx';
import { useContext, useEffect, useEffectEvent } from 'react';
import { useApp } from '../appContext';
import { EntryContext } from '../navigation/page';

/**
 * For what the cloud doesn't tell by itself: asks for the news when the view comes on show, and when the app does.
 * Whoever has read on by more than a screen keeps his place.
 */
export function useRenewal(renew: () => void): void {
  const { foreground } = useApp();
  const entry = useContext(EntryContext);
  const comeBack = useEffectEvent(() => {
    // Those of tabs that aren't on show tell no place.
    const scrollers = [...(entry?.element?.querySelectorAll('main') ?? [])];
    if (scrollers.every(({ scrollTop, clientHeight }) => scrollTop <= clientHeight)) renew();
  });
  useEffect(
    () =>
      reaction(
        () => foreground.isActive,
        (isActive) => isActive && comeBack(),
        { fireImmediately: true },
      ),
    [foreground],
  );
}
