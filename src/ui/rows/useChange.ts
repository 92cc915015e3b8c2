import { useEffect, useState } from 'react';
import type { Bound } from '../../core/bound';

interface Change<T> {
  set(value: T): void;
  /**
   * Whether the last change has failed: the value differs from what the user has set. Undefined if it wasn't this row's
   * change that kept it busy.
   */
  hasFailed: boolean | undefined;
}

/**
 * Remembers what the user has set until its command has ended, for the row's `CommandOutline`.
 * @param keyOf Returns a text for a value that is an object, since values are compared by identity
 */
export function useChange<T>(bound: Bound<T>, keyOf: (value: T | undefined) => unknown = (value) => value): Change<T> {
  const [request, setRequest] = useState<{ value: T }>();
  const { isBusy, value } = bound;
  useEffect(() => (isBusy ? () => setRequest(undefined) : undefined), [isBusy]);
  return {
    set(next) {
      setRequest({ value: next });
      bound.set(next);
    },
    hasFailed: bound.hasFailed ?? (request && keyOf(request.value) !== keyOf(value)),
  };
}
