import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Calls `onChange` once for each change of `values`. A plain effect would also run when the page is uncovered, since all
 * effects then run again, and would overwrite what the user has edited since.
 */
export function useExternalChange(onChange: () => void, values: readonly unknown[]): void {
  const seenValues = useRef(values);
  const reportChange = useEffectEvent(onChange);
  useEffect(() => {
    if (values.every((value, at) => Object.is(value, seenValues.current[at]))) return;
    seenValues.current = values;
    reportChange();
  });
}
