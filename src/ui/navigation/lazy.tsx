import { type ComponentType, type ReactNode, useEffect, useReducer, useState } from 'react';
import { WaitingPage } from './WaitingPage';

type LazyView<P> = ((props: P) => ReactNode) & { load(): Promise<void> | undefined };

/**
 * Makes a view whose code is fetched when it is first drawn; `Waiting` is its placeholder. A failed fetch is retried
 * when the view opens again.
 */
export function lazy<P extends object>(
  load: () => Promise<{ default: ComponentType<P> }>,
  Waiting: ComponentType = WaitingPage,
): LazyView<P> {
  let View: ComponentType<P> | undefined;
  let loading: Promise<void> | undefined;
  const fetchView = async () => {
    try {
      View = (await load()).default;
    } finally {
      loading = undefined;
    }
  };
  const loadOnce = () => (View ? undefined : (loading ??= fetchView()));

  function Lazy(props: P) {
    const [failure, setFailure] = useState<{ error: unknown }>();
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    useEffect(() => {
      loadOnce()?.then(redraw, (error: unknown) => setFailure({ error }));
    }, []);
    if (failure) throw failure.error;
    return View ? <View {...props} /> : <Waiting />;
  }

  return Object.assign(Lazy, { load: loadOnce });
}

/** Fetches a lazy view's code; undefined if there is nothing to wait for. A failure shows when the view is drawn. */
export function preload(View: object): Promise<void> | undefined {
  return 'load' in View ? (View as LazyView<object>).load()?.catch(() => undefined) : undefined;
}
