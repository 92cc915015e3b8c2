import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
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
/** How many pixels a finger may move and still tap. */
const slack = 10;

/** Whether an element under the finger handles the touch itself, as a grip or a slider does. */
const isTaken = (event: TouchEvent) =>
  event.composedPath().some((place) => place instanceof Element && getComputedStyle(place).touchAction === 'none');

/** Whether the page is scrolled to its top. Any ancestor may be the one that scrolls. */
function isAtTop(content: Element): boolean {
  for (let place = content.parentElement; place; place = place.parentElement) {
    if (place.scrollTop > 0) return false;
    if (getComputedStyle(place).overflowY === 'auto') return true;
  }
  return true;
}

/** Wraps the content of a page, which is reloaded when a finger pulls it down from the top. */
export function PullToRefresh({ onRefresh, onPull, children, id }: PullToRefreshProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isRefreshing, setRefreshing] = useState(false);
  const refresh = useEffectEvent(() => {
    setRefreshing(true);
    void onRefresh().finally(() => setRefreshing(false));
  });
  const tell = useEffectEvent((distance: number) => onPull?.(distance));

  useEffect(() => {
    const content = place.current!;
    let start: { x: number; y: number } | undefined;
    let distance = 0;
    const pull = (to: number) => {
      if (to !== distance) tell(to);
      distance = to;
      content.style.setProperty('--pulled', String(Math.min(to, refreshDistance * 1.2) / 2));
      content.toggleAttribute('data-held', to > 0);
    };
    const grip = (event: TouchEvent) => {
      const [finger, another] = event.touches;
      start = finger && !another ? { x: finger.clientX, y: finger.clientY } : undefined;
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
      if (distance <= slack && down > slack)
        event.target?.dispatchEvent(new PointerEvent('pointercancel', { bubbles: true }));
      pull(Math.max(down, 0));
    };
    const letGo = () => {
      if (distance >= refreshDistance) refresh();
      pull(0);
    };
    const listening = new AbortController();
    const { signal } = listening;
    content.addEventListener('touchstart', grip, { signal, passive: true });
    content.addEventListener('touchmove', move, { signal, passive: false });
    content.addEventListener('touchend', letGo, { signal });
    content.addEventListener('touchcancel', () => pull(0), { signal });
    return () => listening.abort();
  }, []);

  return (
    <div ref={place} className={styles.content} data-testid={id}>
      <div className={styles.progress}>
        <ProgressLine isBusy={isRefreshing} />
      </div>
      {children}
    </div>
  );
}
