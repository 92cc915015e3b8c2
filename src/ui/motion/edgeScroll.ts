/** How long a finger rests at an edge before the view scrolls by a step, and how long such a step takes. */
const pause = 300;
const stepTime = 180;

interface Step {
  width: number;
  height: number;
}

/** Scrolls a view on while the finger that carries a tile rests at its edge. */
export class EdgeScroll {
  private way = { x: 0, y: 0 };
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly view: HTMLElement,
    private readonly step: () => Step,
  ) {}

  /** Tells where the finger is; false if that is outside the view. */
  follow({ clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>): boolean {
    const { left, right, top, bottom } = this.view.getBoundingClientRect();
    const { width, height } = this.step();
    const isInside = clientX >= left && clientX < right && clientY >= top && clientY < bottom;
    if (isInside) this.steer(edge(clientX - left, right - left, width / 2), edge(clientY - top, bottom - top, height));
    else this.stop();
    return isInside;
  }

  stop(): void {
    this.steer(0, 0);
  }

  private steer(x: number, y: number) {
    if (x === this.way.x && y === this.way.y) return;
    this.way = { x, y };
    clearTimeout(this.timer);
    if (x || y) this.timer = setTimeout(() => this.scroll(), pause);
  }

  private scroll() {
    const { width, height } = this.step();
    this.view.scrollBy({ left: this.way.x * width, top: this.way.y * height, behavior: 'smooth' });
    this.timer = setTimeout(() => this.scroll(), stepTime + pause);
  }
}

/** Which way to scroll for a finger at this place of the view: -1, 0 or 1. */
function edge(place: number, size: number, zone: number): number {
  const near = Math.min(zone, size / 2);
  return place < near ? -1 : size - place < near ? 1 : 0;
}
