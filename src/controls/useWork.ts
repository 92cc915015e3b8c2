import { useEffect, useRef, useState } from 'react';
import { useApp } from '../ui/appContext';
import { tellFailure } from './tellFailure';

/** Runs what a button asks for. Why it has failed stands beside the button, or is told once that is gone. */
export function useWork(textOf: (failure: unknown) => string) {
  const { notices } = useApp();
  const [error, setError] = useState('');
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  const run = async (work: () => Promise<unknown>, onDone?: () => void) => {
    setError('');
    try {
      await work();
      onDone?.();
    } catch (failure) {
      if (isShown.current) setError(textOf(failure));
      else tellFailure(notices, failure);
    }
  };
  return { error, run, forget: () => setError('') };
}
