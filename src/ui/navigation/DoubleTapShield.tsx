import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef } from 'react';
import styles from './navigation.module.css';
import type { AppNavigator } from './navigator';

/**
 * Catches the second tap of users who double-tap everything. If new content appears within half a second of a tap, this
 * covers the place of the tap, so that the second one doesn't hit that content.
 */
export const DoubleTapShield = observer(function DoubleTapShield({ navigator }: { navigator: AppNavigator }) {
  const { top, contentChanges } = navigator;
  const shield = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const rememberTap = ({ clientX: x, clientY: y, target }: PointerEvent) => {
      // The time of the animation below. With another clock, the shield could cover a button for long.
      navigator.lastTap = { x, y, at: document.timeline.currentTime };
      // A tap elsewhere is no double tap, so the shield goes.
      if (target !== shield.current) for (const animation of shield.current!.getAnimations()) animation.cancel();
    };
    const listening = new AbortController();
    const options = { signal: listening.signal, capture: true };
    addEventListener('pointerup', rememberTap, options);
    // Mouse and pen open menus on press. If a finger's press counted, the shield could catch that finger's own tap.
    addEventListener('pointerdown', (press) => press.pointerType !== 'touch' && rememberTap(press), options);
    return () => listening.abort();
  }, [navigator]);

  useLayoutEffect(() => {
    if (!navigator.lastTap) return;
    const { x, y, at } = navigator.lastTap;
    shield.current!.style.translate = `${x}px ${y}px`;
    const frames = { visibility: ['visible', 'visible'] };
    const animation = shield.current!.animate(frames, { duration: 500, fill: 'backwards' });
    animation.startTime = at;
  }, [navigator, top, contentChanges]);

  // A tap on the shield neither moves the focus nor closes a menu.
  return (
    <div
      ref={shield}
      className={styles.shield}
      onMouseDown={(event) => event.preventDefault()}
      data-react-aria-top-layer
    />
  );
});
