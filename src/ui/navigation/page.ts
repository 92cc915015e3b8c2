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
  /** Nothing is open above. */
  isTop: boolean;
  /** No transition is running. */
  isSettled: boolean;
  /** Where "Back" leads: the title of the page below. */
  backTitle?: string;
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

/** Tells whether something else has opened above the view's page, or in its place. Whoever goes back leaves it. */
export function useIsCovered(): () => boolean {
  const navigator = useContext(NavigatorContext);
  const entry = useContext(EntryContext);
  return useCallback(
    () => !!entry && (entry.isReplaced || (entry.phase !== 'leaving' && navigator?.top !== entry)),
    [entry, navigator],
  );
}

/** Names the page for the back button of the one above it. */
export function usePageTitle(title: string | undefined): void {
  const entry = useContext(EntryContext);
  useLayoutEffect(() => {
    if (entry) runInAction(() => (entry.title = title));
  }, [entry, title]);
}

/** While the page is open, the browser shows this address: to reload it, to keep it, to send it to others. */
export function usePageAddress(address: string): void {
  const entry = useContext(EntryContext);
  useLayoutEffect(() => {
    if (entry) runInAction(() => (entry.address = address));
  }, [entry, address]);
}

/** What stands at the head of the page is heard when it opens, and names the browser's tab. */
export function useHeading(heading: string | undefined): void {
  const entry = useContext(EntryContext);
  useLayoutEffect(() => {
    if (!entry || heading === undefined) return;
    runInAction(() => (entry.heading = heading));
    return () => runInAction(() => (entry.heading = undefined));
  }, [entry, heading]);
}

/** Replaces closing by "Back" while the view is shown; the innermost rule counts. */
export function useBack(rule: BackRule): void {
  const entry = useContext(EntryContext);
  const [place] = useState(() => entry?.nextPlace() ?? 0);
  const goBack = useEffectEvent(rule);
  useLayoutEffect(() => entry?.setBackRule(place, (isCancelled) => goBack(isCancelled)), [entry, place]);
}

/** For what shows another `step` within a page: a second tap isn't meant for what then stands there. */
export function useStep(step: unknown): void {
  const navigator = useContext(NavigatorContext);
  useLayoutEffect(() => navigator?.renew(), [navigator, step]);
}

/**
 * Keeps what lives as long as the page: opened once, closed with the page, not while another page covers it.
 * The clean-up of an insertion effect runs only when the page is removed.
 */
export function useHolder<H extends { open?(): void; close?(): void }>(make: () => H): H {
  const [holder] = useState(make);
  const isOpen = useRef(false);
  useInsertionEffect(
    () => () => {
      // Closing may change what other views show, and nothing may be redrawn from inside this clean-up.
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

/** Tells after a wait whether the view is still on show; one that slides away isn't. */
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
