import { useState } from 'react';
import { StaleAnswer } from '../core/turns';
import { useApp } from './appContext';
import { useIsShown } from './navigation/page';

/**
 * Runs what a button asks for. Why it has failed stands beside the button, or is told once that is gone, after the
 * work's name if it has one. What was asked under an account that is gone concerns nobody any more.
 */
export function useWork(textOf: (failure: unknown) => string, name?: string) {
  const { access, notices } = useApp();
  const [error, setError] = useState('');
  const [isBusy, setBusy] = useState(false);
  const isShown = useIsShown();
  const run = async (work: () => Promise<unknown>, onDone?: () => void) => {
    const { epoch } = access;
    setError('');
    setBusy(true);
    try {
      await work();
      onDone?.();
    } catch (failure) {
      if (isShown()) setError(textOf(failure));
      else if (access.epoch === epoch && !(failure instanceof StaleAnswer))
        notices.show({ title: [name, textOf(failure)].filter(Boolean).join(': '), tone: 'error' });
    }
    setBusy(false);
  };
  return { isBusy, error, run, forget: () => setError('') };
}
