import { useContext, useInsertionEffect } from 'react';
import { EntryContext } from '../ui/navigation/page';

/**
 * Sets the function that runs before the address of a push, a link or the search replaces the page, even if another page
 * covers it. "Back" doesn't call it. The page stays if it resolves to false.
 */
export function useConfirmLeaving(confirm: () => Promise<boolean>): void {
  const entry = useContext(EntryContext);
  // The clean-up of an insertion effect waits until the page is removed.
  useInsertionEffect(() => {
    if (!entry) return;
    Object.assign(entry, { confirmLeaving: confirm });
    return () => void Object.assign(entry, { confirmLeaving: undefined });
  });
}
