import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { ProgressLine } from '../states/ProgressLine';
import styles from './PullToRefresh.module.css';

interface PullToRefreshProps {
  onRefresh: () => Promise<void>;
  /** Told how far the content is pulled, in pixels. */
  onPull?: (way: number) => void;
  children: ReactNode;
  id?: string;
}

const enough = 100;
/** A finger that trembles by less still taps. */
const slack = 10;

/** Whether something in the page needs the finger for itself, as a grip or a slider does. */
const isTaken = (event: TouchEvent) =>
  event.composedPath().some((place) => place instanceof Element && getComputedStyle(place).touchAction === 'none');

/** A tab's content may lie deeper in what scrolls. */
function isAtTop(content: Element): boolean {
  for (let place = content.parentElement; place; place = place.parentElement) {
    if (place.scrollTop > 0) return false;
    if (getComputedStyle(place).overflowY === 'auto') return true;
  }
  return true;
}

/** The whole content of a page, asked for anew when a finger pulls it down from its top. */
export function PullToRefresh({ onRefresh, onPull, children, id }: PullToRefreshProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isRefreshing, setRefreshing] = useState(false);
  const refresh = useEffectEvent(() => {
    setRefreshing(true);
    void onRefresh().finally(() => setRefreshing(false));
  });
  const tell = useEffectEvent((way: number) => onPull?.(way));

  useEffect(() => {
    const content = place.current!;
    let begin: { x: number; y: number } | undefined;
    let way = 0;
    const pull = (to: number) => {
      if (to !== way) tell(to);
      way = to;
      content.style.setProperty('--pulled', String(Math.min(to, enough * 1.2) / 2));
      content.toggleAttribute('data-held', to > 0);
    };
    const grip = (event: TouchEvent) => {
      const [finger, another] = event.touches;
      begin = finger && !another ? { x: finger.clientX, y: finger.clientY } : undefined;
    };
    const move = (event: TouchEvent) => {
      if (!begin) return;
      const finger = event.touches[0]!;
      const down = finger.clientY - begin.y;
      const aside = Math.abs(finger.clientX - begin.x);
      // The first move tells what the finger is up to. Nothing is measured before: most touches are taps.
      if (way === 0 && (down <= 0 || aside > down || !isAtTop(content) || isTaken(event))) {
        begin = undefined;
        return;
      }
      event.preventDefault();
      // As when the browser scrolls: what lies under the finger isn't pressed any more.
      if (way <= slack && down > slack)
        event.target?.dispatchEvent(new PointerEvent('pointercancel', { bubbles: true }));
      pull(Math.max(down, 0));
    };
    const letGo = () => {
      if (way >= enough) refresh();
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
