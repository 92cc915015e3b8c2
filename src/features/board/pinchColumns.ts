import type { Dashboard } from '../../core/board/dashboard';

/** The smallest change of distance that counts as a pinch, in pixels. */
const pinchThreshold = 18;

/** Lets the user change the board's column count by pinching. Returns a function that ends this. */
export function pinchColumns(board: HTMLElement, dashboard: Pick<Dashboard, 'columns' | 'setColumns'>): () => void {
  let pinchStart: { distance: number; columns: number } | undefined;
  let isPinching = false;

  const restartPinch = ({ touches }: TouchEvent) => {
    isPinching = false;
    pinchStart = touches.length === 2 ? { distance: distanceOf(touches), columns: dashboard.columns } : undefined;
  };
  const followPinch = (event: TouchEvent) => {
    if (!pinchStart) return;
    // Otherwise the board would scroll as well.
    event.preventDefault();
    const distance = distanceOf(event.touches);
    isPinching ||= Math.abs(distance - pinchStart.distance) > pinchThreshold;
    if (isPinching && distance > 0) dashboard.setColumns((pinchStart.columns * pinchStart.distance) / distance);
  };

  const listeners = new AbortController();
  const { signal } = listeners;
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const)
    board.addEventListener(type, restartPinch, { signal, passive: true });
  board.addEventListener('touchmove', followPinch, { signal, passive: false });
  return () => listeners.abort();
}

function distanceOf([one, other]: TouchList | Touch[]): number {
  return Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY);
}
