import { useState } from 'react';
import { logLine } from '../core/log/logLine';
import { useHolder } from '../ui/navigation/page';

/** A lazy-loaded holder: undefined while it loads, null if that failed. */
export function useLazyHolder<H extends { open?(): void; close?(): void }>(
  load: () => Promise<H>,
): H | null | undefined {
  const [holder, show] = useState<H | null>();
  useHolder(() => {
    let isClosed = false;
    let loaded: H | undefined;
    const open = async () => {
      try {
        const late = await load();
        if (isClosed) return;
        loaded = late;
        late.open?.();
        show(late);
      } catch (failure) {
        logLine(`A part of the page did not come: ${failure}`);
        show(null);
      }
    };
    const close = () => {
      isClosed = true;
      loaded?.close?.();
    };
    return { open: () => void open(), close };
  });
  return holder;
}
