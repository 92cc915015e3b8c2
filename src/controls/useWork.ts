import { useState } from 'react';
import { useApp } from '../ui/appContext';
import { useIsShown } from '../ui/navigation/page';
import { tellFailure } from './tellFailure';

/**
 * Runs what a button asks for. Why it has failed stands beside the button, or is told once that is gone, after the
 * work's name if it has one.
 */
export function useWork(textOf: (failure: unknown) => string, name?: string) {
  const { notices } = useApp();
  const [error, setError] = useState('');
  const isShown = useIsShown();
  const run = async (work: () => Promise<unknown>, onDone?: () => void) => {
    setError('');
    try {
      await work();
      onDone?.();
    } catch (failure) {
      if (isShown()) setError(textOf(failure));
      else tellFailure(notices, failure, name, textOf);
    }
  };
  return { error, run, forget: () => setError('') };
}
