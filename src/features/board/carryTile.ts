import { EdgeScroll } from '../../ui/motion/edgeScroll';
import { type Cell, gridMargin } from './cell';
import type { TileDrag } from './tileDrag';

interface CarryOptions {
  drag: TileDrag;
  /** The dragged tile's element. Its position is fixed, so the board scrolls beneath it. */
  tile: HTMLElement;
  grid: HTMLElement;
  scroller: HTMLElement;
  cell: () => Cell;
}

/** Makes a tile follow the pointer until it is released, and scrolls the board near its edges. */
export function carryTile(pressEvent: PointerEvent, { drag, tile, grid, scroller, cell }: CarryOptions): void {
  const tileBox = tile.getBoundingClientRect();
  const grip = { x: pressEvent.clientX - tileBox.left, y: pressEvent.clientY - tileBox.top };
  const listeners = new AbortController();
  let lastEvent = pressEvent;
  const edgeScroll = new EdgeScroll(scroller, cell);

  const endDrag = (isDropped: boolean) => {
    listeners.abort();
    edgeScroll.stop();
    if (isDropped) drag.drop();
    else drag.end();
  };
  const moveTile = () => {
    if (drag.draggedId === undefined) return endDrag(false);
    const { clientX, clientY } = lastEvent;
    const [x, y] = [clientX - grip.x, clientY - grip.y];
    const { left, top } = grid.getBoundingClientRect();
    const { width, height } = cell();
    tile.style.setProperty('--held', `${x}px ${y}px`);
    if (!edgeScroll.follow(lastEvent)) return drag.clearPreview();
    drag.moveTo((x - left - gridMargin) / width, (y - top) / height);
  };

  const listen = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
    grid.addEventListener(type, (event) => event.pointerId === pressEvent.pointerId && run(event), {
      signal: listeners.signal,
    });
  listen('pointermove', (event) => {
    lastEvent = event;
    moveTile();
  });
  listen('pointerup', () => endDrag(true));
  listen('pointercancel', () => endDrag(false));
  scroller.addEventListener('scroll', moveTile, { signal: listeners.signal });
  grid.setPointerCapture(pressEvent.pointerId);
  tile.style.setProperty('--grip', `${grip.x}px ${grip.y}px`);
  moveTile();
}
