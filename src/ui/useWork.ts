import { useState } from 'react';
import { StaleAnswer } from '../core/turns';
import { Work } from '../core/work';
import { useApp } from './appContext';
import { useIsShown } from './navigation/page';

/**
 * Runs what a button asks for; nothing begins while something runs. Why it has failed stands beside the button, or is
 * told once that is gone, after the work's name if it has one. What was asked under an account that is gone concerns
 * nobody any more.
 * @param textOf gives nothing where the page has no place for it, and tells the user itself
 */
export function useWork(textOf: (failure: unknown) => string | void, name?: string) {
  const { access, notices } = useApp();
  const [work] = useState(() => new Work());
  const [error, setError] = useState('');
  const isShown = useIsShown();
  const run = async (task: () => Promise<unknown>, onDone?: () => void) => {
    const { epoch } = access;
    await work.run(async () => {
      setError('');
      try {
        await task();
        onDone?.();
      } catch (failure) {
        const text = textOf(failure);
        if (!text) return;
        if (isShown()) setError(text);
        else if (access.epoch === epoch && !(failure instanceof StaleAnswer))
          notices.show({ title: [name, text].filter(Boolean).join(': '), tone: 'error' });
      }
    });
  };
  return { isBusy: work.isRunning, error, run, forget: () => setError('') };
}
