import { runInAction } from 'mobx';
import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useInsertionEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { BackRule, Entry } from './entry';
import type { AppNavigator } from './navigator';

export interface PageState {
  /** Nothing is open above the page. */
  isTop: boolean;
  /** No transition is running. */
  isSettled: boolean;
}

export const NavigatorContext = createContext<AppNavigator | undefined>(undefined);
export const EntryContext = createContext<Entry | undefined>(undefined);
export const PageContext = createContext<PageState>({ isTop: true, isSettled: true });

export function useNavigator(): AppNavigator {
  const navigator = useContext(NavigatorContext);
  if (!navigator) throw new Error('No navigator above this view');
  return navigator;
}

export function usePage(): PageState {
  return useContext(PageContext);
}

/** Tells whether another entry covers or has replaced the view's page. "Back" does neither. */
export function useIsCovered(): () => boolean {
  const navigator = useContext(NavigatorContext);
  const entry = useContext(EntryContext);
  return useCallback(
    () => !!entry && (entry.isReplaced || (entry.phase !== 'leaving' && navigator?.top !== entry)),
    [entry, navigator],
  );
}

/** Shows an address in the browser while the page is open, so that the page can be reloaded, bookmarked and shared. */
export function usePageAddress(address: string): void {
  const entry = useContext(EntryContext);
  useLayoutEffect(() => {
    if (entry) runInAction(() => (entry.address = address));
  }, [entry, address]);
}

/** Sets the page's heading, which screen readers announce and which is the title of the browser's tab. */
export function useHeading(heading: string | undefined): void {
  const entry = useContext(EntryContext);
  useLayoutEffect(() => {
    if (!entry || heading === undefined) return;
    runInAction(() => (entry.heading = heading));
    return () => runInAction(() => (entry.heading = undefined));
  }, [entry, heading]);
}

/** Replaces what "Back" does while the view is shown. The innermost view's rule wins. */
export function useBack(rule: BackRule): void {
  const entry = useContext(EntryContext);
  const [viewNumber] = useState(() => entry?.nextViewNumber() ?? 0);
  const goBack = useEffectEvent(rule);
  useLayoutEffect(() => entry?.setBackRule(viewNumber, (isCancelled) => goBack(isCancelled)), [entry, viewNumber]);
}

/** Keeps the second tap of a double tap from hitting what appears within a page when `step` changes. */
export function useDoubleTapGuard(step: unknown): void {
  const navigator = useContext(NavigatorContext);
  useLayoutEffect(() => navigator?.countContentChange(), [navigator, step]);
}

/**
 * Makes a holder that lives as long as the page: it is closed with the page, not when another page covers it. Only the
 * clean-up of an insertion effect waits until the page is removed.
 */
export function useHolder<H extends { open?(): void; close?(): void }>(make: () => H): H {
  const [holder] = useState(make);
  const isOpen = useRef(false);
  useInsertionEffect(
    () => () => {
      // Closing may change what other views show, and React forbids updates from within this clean-up.
      if (isOpen.current) queueMicrotask(() => holder.close?.());
    },
    [holder],
  );
  useLayoutEffect(() => {
    if (isOpen.current) return;
    isOpen.current = true;
    holder.open?.();
  }, [holder]);
  return holder;
}

/** Tells after an `await` whether the view is still shown. A page that slides out isn't. */
export function useIsShown(): () => boolean {
  const entry = useContext(EntryContext);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return () => isShown.current && entry?.phase !== 'leaving';
}
