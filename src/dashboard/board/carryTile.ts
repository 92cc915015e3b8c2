import { type Cell, gridMargin } from './cell';
import type { TileDrag } from './tileDrag';

/** How long a finger rests at an edge before the board scrolls by a cell, and how long such a step takes. */
const pause = 300;
const stepTime = 180;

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
  let way = { x: 0, y: 0 };
  let timer: ReturnType<typeof setTimeout> | undefined;

  const scroll = () => {
    const { width, height } = cell();
    scroller.scrollBy({ left: way.x * width, top: way.y * height, behavior: 'smooth' });
    timer = setTimeout(scroll, stepTime + pause);
  };
  const steer = (x: number, y: number) => {
    if (x === way.x && y === way.y) return;
    way = { x, y };
    clearTimeout(timer);
    if (x || y) timer = setTimeout(scroll, pause);
  };
  const letGo = (isKept: boolean) => {
    end.abort();
    clearTimeout(timer);
    if (isKept) drag.drop();
    else drag.end();
  };
  const follow = () => {
    if (drag.tile === undefined) return letGo(false);
    const { clientX, clientY } = finger;
    const [x, y] = [clientX - grip.x, clientY - grip.y];
    const view = scroller.getBoundingClientRect();
    const { left, top } = grid.getBoundingClientRect();
    const { width, height } = cell();
    tile.style.setProperty('--held', `${x}px ${y}px`);
    if (clientX < view.left || clientX >= view.right || clientY < view.top || clientY >= view.bottom) {
      drag.leave();
      return steer(0, 0);
    }
    drag.carry((x - left - gridMargin) / width, (y - top) / height);
    steer(edge(clientX - view.left, view.width, width / 2), edge(clientY - view.top, view.height, height));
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

/** Which way to scroll for a finger at this place of the view: -1, 0 or 1. */
function edge(place: number, size: number, zone: number): number {
  const near = Math.min(zone, size / 2);
  return place < near ? -1 : size - place < near ? 1 : 0;
}
