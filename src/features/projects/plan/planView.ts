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
/** Free space on each side of the items when a plan opens, in screen pixels. */
const margin = 16;
const noSize: Size = { width: 0, height: 0 };

const isSameSize = (one: Size, other: Size) => one.width === other.width && one.height === other.height;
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
  private isMoved = false;
  private readonly followers = new Set<() => void>();

  /**
   * @param rise how far items stand above their places, in screen pixels; only the places have to be on the plan then
   * @param filledSide the side of the screen that a new plan fills
   */
  constructor(
    private readonly rise = 0,
    private readonly filledSide: keyof Size = 'height',
  ) {}

  follow(draw: () => void): () => void {
    this.followers.add(draw);
    return () => void this.followers.delete(draw);
  }

  /**
   * A new plan fills one side of the screen, or is smaller if all items wouldn't fit otherwise. When the screen turns, a
   * plan that the user has moved or zoomed keeps its centre; others are shown as if they were new.
   */
  fit(screen: Size, plan: Size, items: readonly Point[] = [], largestItem = noSize): void {
    // A covered page has no size.
    if (!screen.width || !screen.height) return;
    const isKnown = isSameSize(plan, this.planSize) && (this.isMoved || isSameSize(screen, this.screenSize));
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
      return room >= 2 * this.rise ? room / 2 : clamp(position, room - this.rise, this.rise);
    };
    this.x = along(x, 'width');
    this.y = along(y, 'height');
    this.draw();
  }

  draw(): void {
    for (const draw of this.followers) draw();
  }

  moveBy(x: number, y: number): void {
    this.isMoved = true;
    this.set(this.scale, this.x + x, this.y + y);
  }

  /** Zooms, and moves the point of the plan that was at `from` on the screen to `to`. */
  zoomBy(factor: number, to: Point = { x: this.screenSize.width / 2, y: this.screenSize.height / 2 }, from = to): void {
    this.isMoved = true;
    const scale = this.scaleWithin(this.scale * factor);
    const ratio = scale / this.scale;
    this.set(scale, to.x - (from.x - this.x) * ratio, to.y - (from.y - this.y) * ratio);
  }

  /** The nearest place at which an item of this size lies on the plan. The size is in screen pixels. */
  placeWithin({ x, y }: Point, size: Size): Point {
    const { width, height } = this.rise ? noSize : size;
    return {
      x: clamp(x, 0, Math.max(0, this.planSize.width - width / this.scale)),
      y: clamp(y, 0, Math.max(0, this.planSize.height - height / this.scale)),
    };
  }

  private showAll(items: readonly Point[]) {
    const { screenSize, planSize, largestItem, filledSide } = this;
    const along = (axis: keyof Point, side: keyof Size, rise = 0) => {
      const places = items.map((item) => clamp(item[axis], 0, planSize[side]));
      const [from, to] = [Math.min(...places), Math.max(...places)];
      const [start, end] = [margin + rise, screenSize[side] - largestItem[side] - margin + rise];
      return {
        largestScale: to > from ? Math.max(end - start, 0) / (to - from) : Infinity,
        // In the middle of the screen, or as close to it as all items allow.
        position: (scale: number) =>
          clamp((screenSize[side] - planSize[side] * scale) / 2, start - from * scale, end - to * scale),
      };
    };
    const [x, y] = [along('x', 'width'), along('y', 'height', this.rise)];
    const openingScale = screenSize[filledSide] / planSize[filledSide];
    const scale = this.scaleWithin(Math.min(openingScale, x.largestScale, y.largestScale));
    this.set(scale, x.position(scale), y.position(scale));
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
