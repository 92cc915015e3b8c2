/** How long a finger rests at an edge before the view scrolls by a step, and how long such a step takes. */
const pause = 300;
const stepTime = 180;

interface Step {
  width: number;
  height: number;
}

/** Scrolls a view step by step while the finger that drags a tile rests at its edge. */
export class EdgeScroll {
  private direction = { x: 0, y: 0 };
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly view: HTMLElement,
    private readonly step: () => Step,
  ) {}

  /** Takes the finger's position. Returns whether it is inside the view. */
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
    if (x === this.direction.x && y === this.direction.y) return;
    this.direction = { x, y };
    clearTimeout(this.timer);
    if (x || y) this.timer = setTimeout(() => this.scroll(), pause);
  }

  private scroll() {
    const { width, height } = this.step();
    this.view.scrollBy({ left: this.direction.x * width, top: this.direction.y * height, behavior: 'smooth' });
    this.timer = setTimeout(() => this.scroll(), stepTime + pause);
  }
}

/** The scroll direction for a finger at this place of the view: -1, 0 or 1. */
function edge(place: number, size: number, zone: number): number {
  const near = Math.min(zone, size / 2);
  return place < near ? -1 : size - place < near ? 1 : 0;
}
