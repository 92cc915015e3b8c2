import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { tapTolerance } from '../motion/onLongPress';
import { ProgressLine } from '../states/ProgressLine';
import styles from './PullToRefresh.module.css';

interface PullToRefreshProps {
  onRefresh: () => Promise<void>;
  /** Called with the distance of the pull, in pixels. */
  onPull?: (distance: number) => void;
  children: ReactNode;
  id?: string;
}

const refreshDistance = 100;

/** Whether an element under the finger handles the touch itself, as a grip or a slider does. */
const isTaken = (event: TouchEvent) =>
  event.composedPath().some((place) => place instanceof Element && getComputedStyle(place).touchAction === 'none');

/** Whether the page is scrolled to its top. Any ancestor may be the one that scrolls. */
function isAtTop(content: Element): boolean {
  for (let ancestor = content.parentElement; ancestor; ancestor = ancestor.parentElement) {
    if (ancestor.scrollTop > 0) return false;
    if (getComputedStyle(ancestor).overflowY === 'auto') return true;
  }
  return true;
}

/**
 * Moves the content with a finger that pulls it down from the top. Returns the function that ends this.
 * @param onPull Called with the distance of the pull, in pixels; 0 at its end
 * @param onRefresh Called when the finger lets go after a long pull
 */
function followPulls(content: HTMLElement, onPull: (distance: number) => void, onRefresh: () => void): () => void {
  let start: { x: number; y: number } | undefined;
  let distance = 0;
  const pullTo = (newDistance: number) => {
    if (newDistance !== distance) onPull(newDistance);
    distance = newDistance;
    content.style.setProperty('--pulled', String(Math.min(distance, refreshDistance * 1.2) / 2));
    content.toggleAttribute('data-held', distance > 0);
  };
  const press = (event: TouchEvent) => {
    const [finger, secondFinger] = event.touches;
    start = finger && !secondFinger ? { x: finger.clientX, y: finger.clientY } : undefined;
  };
  const move = (event: TouchEvent) => {
    if (!start) return;
    const finger = event.touches[0]!;
    const down = finger.clientY - start.y;
    const aside = Math.abs(finger.clientX - start.x);
    // The first move shows whether this is a pull. Nothing is measured earlier, since most touches are taps.
    if (distance === 0 && (down <= 0 || aside > down || !isAtTop(content) || isTaken(event))) {
      start = undefined;
      return;
    }
    event.preventDefault();
    // Cancels the press of the element under the finger, as the browser does when it scrolls.
    if (distance <= tapTolerance && down > tapTolerance)
      event.target?.dispatchEvent(new PointerEvent('pointercancel', { bubbles: true }));
    pullTo(Math.max(down, 0));
  };
  const release = () => {
    if (distance >= refreshDistance) onRefresh();
    pullTo(0);
  };
  const listeners = new AbortController();
  const { signal } = listeners;
  content.addEventListener('touchstart', press, { signal, passive: true });
  content.addEventListener('touchmove', move, { signal, passive: false });
  content.addEventListener('touchend', release, { signal });
  content.addEventListener('touchcancel', () => pullTo(0), { signal });
  return () => listeners.abort();
}

/** Wraps the content of a page, which is reloaded when a finger pulls it down from the top. */
export function PullToRefresh({ onRefresh, onPull, children, id }: PullToRefreshProps) {
  const content = useRef<HTMLDivElement>(null);
  const [isRefreshing, setRefreshing] = useState(false);
  const refresh = useEffectEvent(() => {
    setRefreshing(true);
    void onRefresh().finally(() => setRefreshing(false));
  });
  const reportPull = useEffectEvent((distance: number) => onPull?.(distance));

  useEffect(
    () =>
      followPulls(
        content.current!,
        (distance) => reportPull(distance),
        () => refresh(),
      ),
    [],
  );

  return (
    <div ref={content} className={styles.content} data-testid={id}>
      <div className={styles.progress}>
        <ProgressLine isBusy={isRefreshing} />
      </div>
      {children}
    </div>
  );
}
