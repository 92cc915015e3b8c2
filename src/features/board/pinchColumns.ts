import type { Dashboard } from '../../core/board/dashboard';

/** The smallest change of distance that counts as a pinch, in pixels. */
const slack = 18;

/** Lets the user change the board's column count by pinching. Returns a function that ends this. */
export function pinchColumns(board: HTMLElement, dashboard: Pick<Dashboard, 'columns' | 'setColumns'>): () => void {
  let begin: { distance: number; columns: number } | undefined;
  let isPinching = false;

  const count = ({ touches }: TouchEvent) => {
    isPinching = false;
    begin = touches.length === 2 ? { distance: distanceOf(touches), columns: dashboard.columns } : undefined;
  };
  const move = (event: TouchEvent) => {
    if (!begin) return;
    // Otherwise the board would scroll as well.
    event.preventDefault();
    const distance = distanceOf(event.touches);
    isPinching ||= Math.abs(distance - begin.distance) > slack;
    if (isPinching && distance > 0) dashboard.setColumns((begin.columns * begin.distance) / distance);
  };

  const end = new AbortController();
  const { signal } = end;
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const)
    board.addEventListener(type, count, { signal, passive: true });
  board.addEventListener('touchmove', move, { signal, passive: false });
  return () => end.abort();
}

function distanceOf([one, other]: TouchList | Touch[]): number {
  return Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY);
}
