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
export function carryTile(press: PointerEvent, { drag, tile, grid, scroller, cell }: CarryOptions): void {
  const corner = tile.getBoundingClientRect();
  const grip = { x: press.clientX - corner.left, y: press.clientY - corner.top };
  const end = new AbortController();
  let finger = press;
  const edges = new EdgeScroll(scroller, cell);

  const letGo = (isKept: boolean) => {
    end.abort();
    edges.stop();
    if (isKept) drag.drop();
    else drag.end();
  };
  const follow = () => {
    if (drag.tile === undefined) return letGo(false);
    const { clientX, clientY } = finger;
    const [x, y] = [clientX - grip.x, clientY - grip.y];
    const { left, top } = grid.getBoundingClientRect();
    const { width, height } = cell();
    tile.style.setProperty('--held', `${x}px ${y}px`);
    if (!edges.follow(finger)) return drag.leave();
    drag.carry((x - left - gridMargin) / width, (y - top) / height);
  };

  const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
    grid.addEventListener(type, (event) => event.pointerId === press.pointerId && run(event), { signal: end.signal });
  on('pointermove', (event) => {
    finger = event;
    follow();
  });
  on('pointerup', () => letGo(true));
  on('pointercancel', () => letGo(false));
  scroller.addEventListener('scroll', follow, { signal: end.signal });
  grid.setPointerCapture(press.pointerId);
  tile.style.setProperty('--grip', `${grip.x}px ${grip.y}px`);
  follow();
}
