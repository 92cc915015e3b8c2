import { when } from 'mobx';
import { useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useApp } from './appContext';
import { EntryContext } from './navigation/page';

/**
 * Shows a notice if a holder's work fails while the view that would show the error is covered or closed, unless the
 * account has changed. MobX observes both functions.
 */
export function useFailureNotice(isRunning: () => boolean, failureText: () => string | undefined): void {
  const { access, notices } = useApp();
  const entry = useContext(EntryContext);
  const [epoch] = useState(access.epoch);
  const cancelNotice = useRef(() => {});
  const showFailure = () => {
    const title = failureText();
    if (title && access.epoch === epoch) notices.show({ title, tone: 'error' });
  };
  const showFailureAtEnd = useEffectEvent(() => {
    cancelNotice.current();
    if (isRunning()) cancelNotice.current = when(() => !isRunning(), showFailure);
  });
  useEffect(() => {
    // A view that is shown again shows the error itself.
    cancelNotice.current();
    // An error shown while the page slides out would go unread.
    const stopWatching = when(
      () => entry?.phase === 'leaving',
      () => showFailureAtEnd(),
    );
    return () => {
      stopWatching();
      showFailureAtEnd();
    };
  }, [entry]);
}
