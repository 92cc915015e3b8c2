import { EdgeScroll } from '../../ui/motion/edgeScroll';
import { type Cell, gridMargin } from './cell';
import type { TileDrag } from './tileDrag';

interface Hand {
  drag: TileDrag;
  /** The element of the tile in hand. It stands still on the screen while the board scrolls under it. */
  tile: HTMLElement;
  grid: HTMLElement;
  scroller: HTMLElement;
  cell: () => Cell;
}

/** Lets a tile follow the finger until that lets go; near an edge the board scrolls on. */
export function carryTile(press: PointerEvent, { drag, tile, grid, scroller, cell }: Hand): void {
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
