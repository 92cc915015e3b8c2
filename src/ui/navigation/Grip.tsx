import { type PointerEvent, useRef } from 'react';
import styles from './navigation.module.css';

const closeDistance = 60;

/** The grip by which a sheet is dragged down. Calls `onRelease` if it is let go far enough from where it began. */
export function Grip({ onRelease }: { onRelease: () => void }) {
  const startY = useRef<number>(undefined);

  const distanceOf = (event: PointerEvent) => Math.max(0, event.clientY - startY.current!);
  const release = (event: PointerEvent<HTMLElement>) => {
    if (startY.current === undefined) return;
    const sheet = event.currentTarget.parentElement!;
    const distance = distanceOf(event);
    startY.current = undefined;
    if (distance > closeDistance) onRelease();
    // A sheet that stays open slides back up; one that closes slides out from here.
    sheet.animate([{ translate: `0 ${distance}px` }, { translate: '0 0' }], { duration: 200, easing: 'ease-out' });
    sheet.style.translate = '';
  };

  return (
    <div
      className={styles.handle}
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        startY.current = event.clientY;
      }}
      onPointerMove={(event) => {
        if (startY.current !== undefined)
          event.currentTarget.parentElement!.style.translate = `0 ${distanceOf(event)}px`;
      }}
      onPointerUp={release}
      onPointerCancel={release}
    />
  );
}
