/** How long a finger rests at an edge before the view scrolls by a step, and how long such a step takes. */
const restTime = 300;
const stepTime = 180;

interface Step {
  width: number;
  height: number;
}

/** Scrolls a view step by step while the finger that drags a tile rests at its edge. */
export class EdgeScroll {
  private direction = { x: 0, y: 0 };
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** @param widestEdge the part of the view that an edge may take, if a step isn't smaller */
  constructor(
    private readonly view: HTMLElement,
    private readonly measureStep: () => Step,
    private readonly widestEdge = 1 / 2,
  ) {}

  /** Takes the finger's position. Returns whether it is inside the view. */
  follow({ clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>): boolean {
    const { left, right, top, bottom } = this.view.getBoundingClientRect();
    const { width, height } = this.measureStep();
    const isInside = clientX >= left && clientX < right && clientY >= top && clientY < bottom;
    if (isInside)
      this.setDirection(
        directionAt(clientX - left, right - left, Math.min(width / 2, (right - left) * this.widestEdge)),
        directionAt(clientY - top, bottom - top, Math.min(height, (bottom - top) * this.widestEdge)),
      );
    else this.stop();
    return isInside;
  }

  stop(): void {
    this.setDirection(0, 0);
  }

  private setDirection(x: number, y: number) {
    if (x === this.direction.x && y === this.direction.y) return;
    this.direction = { x, y };
    clearTimeout(this.timer);
    if (x || y) this.timer = setTimeout(() => this.scroll(), restTime);
  }

  private scroll() {
    const { width, height } = this.measureStep();
    this.view.scrollBy({ left: this.direction.x * width, top: this.direction.y * height, behavior: 'smooth' });
    this.timer = setTimeout(() => this.scroll(), stepTime + restTime);
  }
}

/** The scroll direction for a finger at this place of the view: -1, 0 or 1. */
function directionAt(place: number, size: number, edgeWidth: number): number {
  return place < edgeWidth ? -1 : size - place < edgeWidth ? 1 : 0;
}
