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
    const note = (event: PointerEvent) => {
      navigator.lastTap = event;
      // Whoever has tapped elsewhere means what stands there now.
      if (event.target !== box.current) for (const animation of box.current!.getAnimations()) animation.cancel();
    };
    addEventListener('pointerup', note, true);
    return () => removeEventListener('pointerup', note, true);
  }, [navigator]);

  useLayoutEffect(() => {
    if (!navigator.lastTap) return;
    const { clientX, clientY, timeStamp } = navigator.lastTap;
    box.current!.style.translate = `${clientX}px ${clientY}px`;
    box.current!.animate({ visibility: ['visible', 'visible'] }, { duration: 500, fill: 'backwards' }).startTime =
      timeStamp;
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
