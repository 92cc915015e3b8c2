import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef } from 'react';
import styles from './navigation.module.css';
import type { AppNavigator } from './navigator';

/**
 * Many tap twice on everything, as they do with a mouse. The second tap isn't meant for what has just come to stand
 * there: for that long, this lies where the last tap was, and takes it.
 */
export const Shield = observer(function Shield({ navigator }: { navigator: AppNavigator }) {
  const { top, news } = navigator;
  const box = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const note = ({ clientX: x, clientY: y, target }: PointerEvent) => {
      // By the clock of the animation below: by another one, it could cover a button for long.
      navigator.lastTap = { x, y, at: document.timeline.currentTime };
      // Whoever has tapped elsewhere means what stands there now.
      if (target !== box.current) for (const animation of box.current!.getAnimations()) animation.cancel();
    };
    const listening = new AbortController();
    const options = { signal: listening.signal, capture: true };
    addEventListener('pointerup', note, options);
    // A mouse or a pen opens a menu as it goes down. A finger hasn't tapped yet: what comes meanwhile would take its tap.
    addEventListener('pointerdown', (press) => press.pointerType !== 'touch' && note(press), options);
    return () => listening.abort();
  }, [navigator]);

  useLayoutEffect(() => {
    if (!navigator.lastTap) return;
    const { x, y, at } = navigator.lastTap;
    box.current!.style.translate = `${x}px ${y}px`;
    box.current!.animate({ visibility: ['visible', 'visible'] }, { duration: 500, fill: 'backwards' }).startTime = at;
  }, [navigator, top, news]);

  // What has the focus keeps it, and a menu stays open.
  return (
    <div
      ref={box}
      className={styles.shield}
      onMouseDown={(event) => event.preventDefault()}
      data-react-aria-top-layer
    />
  );
});
