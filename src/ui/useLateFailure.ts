import { when } from 'mobx';
import { useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useApp } from './appContext';
import { EntryContext } from './navigation/page';

/**
 * For a view that shows what a holder does: if that fails once the view is gone, the user is told all the same, unless
 * the account has changed. Both functions are observed.
 */
export function useLateFailure(isRunning: () => boolean, failureText: () => string | undefined): void {
  const { access, notices } = useApp();
  const entry = useContext(EntryContext);
  const [epoch] = useState(access.epoch);
  const stopWaiting = useRef(() => {});
  const tell = () => {
    const title = failureText();
    if (title && access.epoch === epoch) notices.show({ title, tone: 'error' });
  };
  const wait = useEffectEvent(() => {
    stopWaiting.current();
    if (isRunning()) stopWaiting.current = when(() => !isRunning(), tell);
  });
  useEffect(() => {
    stopWaiting.current();
    // Nobody reads what comes while the page slides away.
    const stopWatching = when(
      () => entry?.phase === 'leaving',
      () => wait(),
    );
    return () => {
      stopWatching();
      wait();
    };
  }, [entry]);
}
