export interface Size {
  width: number;
  height: number;
}
export interface Point {
  x: number;
  y: number;
}

/** The size of a plan without a picture. */
export const defaultSize: Size = { width: 1600, height: 1200 };

/** The highest zoom, relative to the one at which the plan fills the screen. */
const maxZoom = 16;
/** The size of an object's mark with its name, in screen pixels. */
const markSize: Size = { width: 112, height: 64 };
/** The height of the icon alone. */
export const markHeight = 40;
/** Free space around the items when a plan opens, in screen pixels. */
const margin = 32;
const noSize: Size = { width: 0, height: 0 };

export const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high);

/** The offset of one of several marks from their centre, in rows that fit into `room`. In screen pixels. */
export function placeInRows(index: number, count: number, room: number): Point {
  const { width, height } = markSize;
  const perRow = clamp(Math.floor(room / width), 1, count);
  const row = Math.floor(index / perRow);
  const inRow = Math.min(perRow, count - perRow * row);
  return { x: ((index % perRow) - inRow / 2) * width, y: (row - Math.ceil(count / perRow) / 2) * height };
}

/** The zoom and the position of a plan. Each change is drawn by the followers, without a React render. */
export class PlanView {
  /** Screen pixels per unit of the plan. */
  scale = 1;
  /** The position of the plan's upper left corner on the screen. */
  x = 0;
  y = 0;
  private screenSize = noSize;
  private planSize = noSize;
  private largestItem = noSize;
  private readonly followers = new Set<() => void>();

  /**
   * @param holdsPlaces only the places of items have to be on the plan; the items themselves may stick out
   * @param fillsScreen a new plan fills the screen, even if a part of its height is hidden then
   */
  constructor(
    private readonly holdsPlaces = false,
    private readonly fillsScreen = false,
  ) {}

  follow(draw: () => void): () => void {
    this.followers.add(draw);
    return () => void this.followers.delete(draw);
  }

  /**
   * A new plan fills the screen, but a wide one is no higher than it. It is smaller if all items wouldn't fit otherwise.
   * A known plan keeps its centre when the screen turns.
   */
  fit(screen: Size, plan: Size, items: readonly Point[] = [], largestItem = noSize): void {
    // A covered page has no size.
    if (!screen.width || !screen.height) return;
    const isKnown =
      this.screenSize !== noSize && plan.width === this.planSize.width && plan.height === this.planSize.height;
    const { x, y } = this.middle;
    this.screenSize = screen;
    this.planSize = plan;
    this.largestItem = largestItem;
    if (!isKnown) return this.showAll(items);
    const scale = this.scaleWithin(this.scale);
    this.set(scale, screen.width / 2 - x * scale, screen.height / 2 - y * scale);
  }

  /** A place for one of several new items, side by side in the middle of the screen. */
  spread(index: number, count: number): Point {
    const { x, y } = placeInRows(index, count, this.screenSize.width);
    return { x: this.middle.x + x / this.scale, y: this.middle.y + y / this.scale };
  }

  /** The point of the plan in the middle of the screen. */
  get middle(): Point {
    return {
      x: (this.screenSize.width / 2 - this.x) / this.scale,
      y: (this.screenSize.height / 2 - this.y) / this.scale,
    };
  }

  /**
   * Moves and zooms the plan. If larger than the screen, it leaves no empty margin, except where items may stick out;
   * if smaller, it is centred.
   */
  set(scale: number, x: number, y: number): void {
    if (this.screenSize === noSize || ![scale, x, y].every(Number.isFinite)) return;
    this.scale = this.scaleWithin(scale);
    const along = (position: number, side: keyof Size) => {
      const room = this.screenSize[side] - Math.max(this.planSize[side] * this.scale, this.largestItem[side]);
      const overhang = this.holdsPlaces ? markHeight : 0;
      return room >= 2 * overhang ? room / 2 : clamp(position, room - overhang, overhang);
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

  /** Zooms, and moves the point of the plan that was at `from` on the screen to `to`. */
  zoomBy(factor: number, to: Point = { x: this.screenSize.width / 2, y: this.screenSize.height / 2 }, from = to): void {
    const scale = this.scaleWithin(this.scale * factor);
    const ratio = scale / this.scale;
    this.set(scale, to.x - (from.x - this.x) * ratio, to.y - (from.y - this.y) * ratio);
  }

  /** The nearest place at which an item of this size lies on the plan. The size is in screen pixels. */
  placeWithin({ x, y }: Point, size: Size): Point {
    const { width, height } = this.holdsPlaces ? noSize : size;
    return {
      x: clamp(x, 0, Math.max(0, this.planSize.width - width / this.scale)),
      y: clamp(y, 0, Math.max(0, this.planSize.height - height / this.scale)),
    };
  }

  private showAll(items: readonly Point[]) {
    const { screenSize, planSize, largestItem } = this;
    const along = (axis: keyof Point, side: keyof Size, rise = 0) => {
      const places = items.map((item) => clamp(item[axis], 0, planSize[side]));
      const [from, to] = places.length ? [Math.min(...places), Math.max(...places)] : [0, planSize[side]];
      const room = screenSize[side] - largestItem[side] - margin - rise;
      return { from, to, rise, scale: places.length && to > from ? Math.max(room, 0) / (to - from) : Infinity };
    };
    // Items of which only the places are on the plan can stand above them.
    const [x, y] = [along('x', 'width'), along('y', 'height', this.holdsPlaces ? markHeight : 0)];
    const fills = this.fillsScreen || planSize.width < planSize.height;
    const openingScale = fills ? this.fillingScale : screenSize.height / planSize.height;
    const scale = this.scaleWithin(Math.min(openingScale, x.scale, y.scale));
    const itemSize = items.length ? largestItem : noSize;
    const start = ({ from, to, rise }: typeof x, side: keyof Size) => {
      const room = screenSize[side] - planSize[side] * scale;
      // Otherwise the middle of the items is in the middle of the screen. The sizes may not be exact.
      return room > -1 ? room / 2 : (screenSize[side] - itemSize[side] + rise - (from + to) * scale) / 2;
    };
    this.set(scale, start(x, 'width'), start(y, 'height'));
  }

  private get fillingScale(): number {
    return Math.max(this.screenSize.width / this.planSize.width, this.screenSize.height / this.planSize.height);
  }

  /** Limits the zoom, from the whole plan to `maxZoom`. */
  private scaleWithin(scale: number): number {
    const fittingScale = Math.min(
      this.screenSize.width / this.planSize.width,
      this.screenSize.height / this.planSize.height,
    );
    return clamp(scale, fittingScale, this.fillingScale * maxZoom);
  }
}
