import { observer } from 'mobx-react-lite';
import { Activity, useCallback, useLayoutEffect, useMemo, useRef } from 'react';
import type { Entry } from './entry';
import { Grip } from './Grip';
import { moveIn, moveOut } from './motion';
import styles from './navigation.module.css';
import type { AppNavigator } from './navigator';
import { EntryContext, PageContext } from './page';
import { PageBoundary } from './PageBoundary';

/** Draws one entry of the stack, animates it in and out and restores its focus. */
export const EntryView = observer(function EntryView({ entry, navigator }: { entry: Entry; navigator: AppNavigator }) {
  const { kind, phase, View, options } = entry;
  const box = useRef<HTMLDivElement>(null);
  const isTop = navigator.top === entry;
  const isSettled = !navigator.isMoving;
  const backTitle = navigator.backTitle(entry);
  const page = useMemo(() => ({ isTop, isSettled, backTitle }), [isTop, isSettled, backTitle]);
  const close = useCallback((result: unknown) => navigator.close(entry, result), [navigator, entry]);

  useLayoutEffect(() => {
    entry.element = box.current;
    if (phase !== 'entering' && phase !== 'leaving') return;
    const below = kind === 'page' ? navigator.pageBelow(entry)?.element : undefined;
    const move = phase === 'entering' ? moveIn : moveOut;
    void move(kind, box.current!, below ?? undefined).then(() => {
      if (entry.phase === phase) navigator.settle(entry);
    });
  }, [entry, navigator, kind, phase]);

  useLayoutEffect(() => {
    if (!isTop || phase === 'loading') return;
    const element = box.current!;
    // A sheet or dialog is named after its heading, unless its opener names it.
    if (entry.kind !== 'page' && entry.options.title === undefined)
      element.ariaLabel = element.querySelector('h1, h2, h3')?.textContent ?? null;
    if (element.contains(document.activeElement)) return;
    // The app's first page doesn't take the focus: users begin at its top anyway, and focusing would delay the start.
    if (entry.id === 1 && !entry.focused) return;
    entry.focused?.focus({ preventScroll: true });
    // That element may be removed, hidden or disabled by now.
    if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
  }, [entry, isTop, phase]);

  const tapBeside = () => {
    const { dismissible = true } = options;
    if (typeof dismissible === 'function' ? dismissible() : dismissible) navigator.back();
  };
  return (
    <div
      ref={box}
      className={styles[kind]}
      hidden={phase === 'loading'}
      inert={!isTop}
      tabIndex={-1}
      role={kind === 'page' ? undefined : 'dialog'}
      aria-modal={kind === 'page' ? undefined : true}
      aria-label={options.title}
      onFocus={(event) => (entry.focused = event.target)}
    >
      {kind !== 'page' && <div className={styles.shade} onClick={tapBeside} />}
      <Activity mode={navigator.isCovered(entry) ? 'hidden' : 'visible'}>
        <div className={styles.surface}>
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
