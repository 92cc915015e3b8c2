import { observer } from 'mobx-react-lite';
import { Activity, useCallback, useLayoutEffect, useMemo, useRef } from 'react';
import type { Entry } from './entry';
import { Grip } from './Grip';
import { animateEntry } from './motion';
import styles from './navigation.module.css';
import type { AppNavigator } from './navigator';
import { EntryContext, PageContext } from './page';
import { PageBoundary } from './PageBoundary';

/** Draws one entry of the stack, animates it in and out and restores its focus. */
export const EntryView = observer(function EntryView({ entry, navigator }: { entry: Entry; navigator: AppNavigator }) {
  const { kind, phase, View, options } = entry;
  const frame = useRef<HTMLDivElement>(null);
  const isTop = navigator.top === entry;
  const isSettled = !navigator.isMoving;
  const page = useMemo(() => ({ isTop, isSettled }), [isTop, isSettled]);
  const close = useCallback((result: unknown) => navigator.close(entry, result), [navigator, entry]);

  useLayoutEffect(() => {
    entry.element = frame.current;
    if (phase === 'entering' || phase === 'leaving') void move(entry, navigator);
  }, [entry, navigator, phase]);

  useLayoutEffect(() => {
    if (!isTop || phase === 'loading') return;
    const element = frame.current!;
    // A sheet or dialog is named after its heading, unless its opener names it.
    if (entry.kind !== 'page' && entry.options.title === undefined)
      element.ariaLabel = element.querySelector('h1, h2, h3')?.textContent ?? null;
    restoreFocus(entry, element);
  }, [entry, isTop, phase]);

  const closeByTap = () => {
    const { dismissible = true } = options;
    if (typeof dismissible === 'function' ? dismissible() : dismissible) navigator.back();
  };
  return (
    <div
      ref={frame}
      className={styles[kind]}
      hidden={phase === 'loading'}
      inert={!isTop}
      tabIndex={-1}
      role={kind === 'page' ? undefined : 'dialog'}
      aria-modal={kind === 'page' ? undefined : true}
      aria-label={options.title}
      onFocus={(event) => (entry.focusedElement = event.target)}
    >
      {kind !== 'page' && <div className={styles.shade} onClick={closeByTap} />}
      <Activity mode={navigator.isCovered(entry) ? 'hidden' : 'visible'}>
        <div className={styles.surface} data-cards={options.hasCards}>
          {kind === 'sheet' && options.handle !== false && <Grip onRelease={() => navigator.back()} />}
          <EntryContext value={entry}>
            <PageContext value={page}>
              <PageBoundary>{phase !== 'loading' && <View {...entry.props} close={close} />}</PageBoundary>
            </PageContext>
          </EntryContext>
        </div>
      </Activity>
    </div>
  );
});

async function move(entry: Entry, navigator: AppNavigator): Promise<void> {
  const { phase } = entry;
  await animateEntry(entry, entry.kind === 'page' ? navigator.pageBelow(entry)?.element : undefined);
  if (entry.phase === phase) navigator.settle(entry);
}

/** Focuses the element that had the focus before, otherwise the entry itself. */
function restoreFocus({ id, focusedElement }: Entry, element: HTMLElement): void {
  if (element.contains(document.activeElement)) return;
  // The app's first page doesn't take the focus: users begin at its top anyway, and focusing would delay the start.
  if (id === 1 && !focusedElement) return;
  focusedElement?.focus({ preventScroll: true });
  // That element may be removed, hidden or disabled by now.
  if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
}
