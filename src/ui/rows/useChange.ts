import { useEffect, useState } from 'react';
import type { Bound } from '../../core/bound';

interface Change<T> {
  set(value: T): void;
  /** Whether the value isn't, or isn't any more, what the user has set last. */
  hasFailed: boolean;
}

/** For a row's `CommandOutline`: remembers what the user has set until its command has ended. */
export function useChange<T>(bound: Bound<T>): Change<T> {
  const [wanted, setWanted] = useState<{ value: T }>();
  const { isBusy, value } = bound;
  useEffect(() => (isBusy ? () => setWanted(undefined) : undefined), [isBusy]);
  return {
    set(next) {
      setWanted({ value: next });
      bound.set(next);
    },
    hasFailed: bound.hasFailed ?? (wanted !== undefined && wanted.value !== value),
  };
}
