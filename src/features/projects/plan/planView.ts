export interface Size {
  width: number;
  height: number;
}
export interface Point {
  x: number;
  y: number;
}

/** A plan without a picture. */
export const plainSize: Size = { width: 1600, height: 1200 };

/** Against the size at which the plan fills the screen. */
const closest = 16;
/** What an object takes on the screen, with its name. */
const markRoom: Size = { width: 112, height: 64 };
/** The icon alone. */
export const markHeight = 40;
/** Beside what must be in sight when a plan opens. */
const margin = 32;
const none: Size = { width: 0, height: 0 };

export const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

/** Places about a middle, in pixels of the screen, in rows as long as it has room for. */
export function sideBySide(index: number, count: number, room: number): Point {
  const { width, height } = markRoom;
  const perRow = clamp(Math.floor(room / width), 1, count);
  const row = Math.floor(index / perRow);
  const inRow = Math.min(perRow, count - perRow * row);
  return { x: ((index % perRow) - inRow / 2) * width, y: (row - Math.ceil(count / perRow) / 2) * height };
}

/** How far a plan is zoomed and where it stands. Whoever draws it follows each change, so no view is drawn anew. */
export class PlanView {
  /** Pixels of the screen for each unit of the plan. */
  scale = 1;
  /** Where the plan's upper left corner lies on the screen. */
  x = 0;
  y = 0;
  private screen = none;
  private plan = none;
  private largestItem = none;
  private readonly followers = new Set<() => void>();

  /** @param holdsPlaces only the places of items keep to the plan, while they themselves may stick out */
  constructor(private readonly holdsPlaces = false) {}

  follow(draw: () => void): () => void {
    this.followers.add(draw);
    return () => void this.followers.delete(draw);
  }

  /**
   * A new plan opens so large that it fills the screen, but shows all that stands on it. A known one keeps its middle
   * when the screen turns.
   */
  fit(screen: Size, plan: Size, items: readonly Point[] = [], largestItem = none): void {
    // A page that is covered has no size.
    if (!screen.width || !screen.height) return;
    const isKnown = this.screen !== none && plan.width === this.plan.width && plan.height === this.plan.height;
    const { x, y } = this.middle;
    this.screen = screen;
    this.plan = plan;
    this.largestItem = largestItem;
    if (!isKnown) return this.showAll(items);
    const scale = this.scaleWithin(this.scale);
    this.set(scale, screen.width / 2 - x * scale, screen.height / 2 - y * scale);
  }

  /** Places side by side in the middle of what is on screen. */
  spread(index: number, count: number): Point {
    const { x, y } = sideBySide(index, count, this.screen.width);
    return { x: this.middle.x + x / this.scale, y: this.middle.y + y / this.scale };
  }

  /** The spot of the plan in the middle of the screen. */
  get middle(): Point {
    return { x: (this.screen.width / 2 - this.x) / this.scale, y: (this.screen.height / 2 - this.y) / this.scale };
  }

  /**
   * No empty margin shows beside what is larger than the screen, save where items may stick out; what is smaller stands
   * in its middle.
   */
  set(scale: number, x: number, y: number): void {
    if (this.screen === none || ![scale, x, y].every(Number.isFinite)) return;
    this.scale = this.scaleWithin(scale);
    const along = (wanted: number, side: keyof Size) => {
      const room = this.screen[side] - Math.max(this.plan[side] * this.scale, this.largestItem[side]);
      const reach = this.holdsPlaces ? markHeight : 0;
      return room >= 2 * reach ? room / 2 : clamp(wanted, room - reach, reach);
    };
    this.x = along(x, 'width');
    this.y = along(y, 'height');
    this.draw();
  }

  draw(): void {
    for (const draw of this.followers) draw();
  }

  moveBy(x: number, y: number): void {
    this.set(this.scale, this.x + x, this.y + y);
  }

  /** What lies at the given spot of the screen stays there, or comes there from where the fingers were before. */
  zoomBy(factor: number, to: Point = { x: this.screen.width / 2, y: this.screen.height / 2 }, from = to): void {
    const scale = this.scaleWithin(this.scale * factor);
    const ratio = scale / this.scale;
    this.set(scale, to.x - (from.x - this.x) * ratio, to.y - (from.y - this.y) * ratio);
  }

  /** The nearest place at which an item of this size on the screen lies on the plan. */
  placeWithin({ x, y }: Point, size: Size): Point {
    const { width, height } = this.holdsPlaces ? none : size;
    return {
      x: clamp(x, 0, Math.max(0, this.plan.width - width / this.scale)),
      y: clamp(y, 0, Math.max(0, this.plan.height - height / this.scale)),
    };
  }

  private showAll(items: readonly Point[]) {
    const { screen, plan, largestItem } = this;
    const along = (axis: keyof Point, side: keyof Size) => {
      const places = items.map((item) => clamp(item[axis], 0, plan[side]));
      const [from, to] = places.length ? [Math.min(...places), Math.max(...places)] : [0, plan[side]];
      const room = screen[side] - largestItem[side] - margin;
      return { from, to, scale: places.length && to > from ? Math.max(room, 0) / (to - from) : Infinity };
    };
    const [x, y] = [along('x', 'width'), along('y', 'height')];
    const scale = this.scaleWithin(Math.min(this.filling, x.scale, y.scale));
    const start = (room: number, { from, to }: typeof x) => (room - (from + to) * scale) / 2;
    const own = items.length ? largestItem : none;
    this.set(scale, start(screen.width - own.width, x), start(screen.height - own.height, y));
  }

  private get filling(): number {
    return Math.max(this.screen.width / this.plan.width, this.screen.height / this.plan.height);
  }

  /** From the whole plan to a close look. */
  private scaleWithin(scale: number): number {
    const whole = Math.min(this.screen.width / this.plan.width, this.screen.height / this.plan.height);
    return clamp(scale, whole, this.filling * closest);
  }
}
