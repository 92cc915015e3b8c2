import { useState } from 'react';
import { logLine } from '../core/log/logLine';
import { useHolder } from '../ui/navigation/page';

/** A lazy-loaded holder: undefined while it loads, null if that failed. */
export function useLazyHolder<H extends { open?(): void; close?(): void }>(
  load: () => Promise<H>,
): H | null | undefined {
  const [holder, setHolder] = useState<H | null>();
  useHolder(() => {
    let isClosed = false;
    let openHolder: H | undefined;
    const open = async () => {
      try {
        const newHolder = await load();
        if (isClosed) return;
        openHolder = newHolder;
        newHolder.open?.();
        setHolder(newHolder);
      } catch (failure) {
        logLine(`A part of the page did not come: ${failure}`);
        setHolder(null);
      }
    };
    const close = () => {
      isClosed = true;
      openHolder?.close?.();
    };
    return { open: () => void open(), close };
  });
  return holder;
}
