import { type PointerEvent, useRef } from 'react';
import styles from './navigation.module.css';

const enough = 60;

/** Draws its sheet down with the finger; let go far enough, the sheet is left by the same rules as by "Back". */
export function Grip({ onRelease }: { onRelease: () => void }) {
  const from = useRef<number>(undefined);

  const drag = (event: PointerEvent) => Math.max(0, event.clientY - from.current!);
  const release = (event: PointerEvent<HTMLElement>) => {
    if (from.current === undefined) return;
    const sheet = event.currentTarget.parentElement!;
    const way = drag(event);
    from.current = undefined;
    if (way > enough) onRelease();
    // A sheet that stays slides back up; one that leaves does so from here.
    sheet.animate([{ translate: `0 ${way}px` }, { translate: '0 0' }], { duration: 200, easing: 'ease-out' });
    sheet.style.translate = '';
  };

  return (
    <div
      className={styles.handle}
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        from.current = event.clientY;
      }}
      onPointerMove={(event) => {
        if (from.current !== undefined) event.currentTarget.parentElement!.style.translate = `0 ${drag(event)}px`;
      }}
      onPointerUp={release}
      onPointerCancel={release}
    />
  );
}
