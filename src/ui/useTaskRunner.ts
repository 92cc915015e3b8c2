import { useState } from 'react';
import { TaskRunner } from '../core/taskRunner';
import { StaleAnswer } from '../core/turns';
import { useApp } from './appContext';
import { useIsShown } from './navigation/page';

/**
 * Runs the work of a button, one task at a time. `error` says why the last task failed. If the view is hidden by then,
 * a notice that begins with `name` says so instead, unless the account has changed.
 * @param failureText Returns the text of a failure, or nothing if it tells the user itself
 */
export function useTaskRunner(failureText: (failure: unknown) => string | void, name?: string) {
  const { access, notices } = useApp();
  const [work] = useState(() => new TaskRunner());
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
        const text = failureText(failure);
        if (!text) return;
        if (isShown()) setError(text);
        else if (access.epoch === epoch && !(failure instanceof StaleAnswer))
          notices.show({ title: [name, text].filter(Boolean).join(': '), tone: 'error' });
      }
    });
  };
  return { isBusy: work.isRunning, error, run, forget: () => setError('') };
}
