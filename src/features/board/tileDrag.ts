import { makeAutoObservable, observableRef } from 'mobx';
import type { Dashboard } from '../../core/board/dashboard';
import { type GridLayout, listColumns, moveTile, type Placement, type Span } from '../../core/board/layout';

/** A tile wavers near the border of two cells without changing its mind. */
const enough = 0.6;

/** A tile in the user's hand, and how the others make room for it. */
export class TileDrag {
  /** The tile in hand. */
  tile: number | undefined = undefined;
  /** The last one that was let go: it lies where it fell, while the others glide. */
  dropped: number | undefined = undefined;
  /** How all lie if the tile is let go now. */
  private preview: GridLayout | undefined = undefined;
  private before: GridLayout = new Map();
  private target = { column: 0, row: 0 };

  constructor(private readonly dashboard: Pick<Dashboard, 'layout' | 'isList' | 'canPlace' | 'place'>) {
    makeAutoObservable<TileDrag, 'dashboard' | 'preview' | 'before' | 'target'>(this, {
      dashboard: false,
      preview: observableRef,
      before: false,
      target: false,
    });
  }

  get layout(): GridLayout {
    return this.preview ?? this.dashboard.layout;
  }

  /** Where the tile lands if it is let go now, unless that is where it came from. */
  get landing(): Placement | undefined {
    if (this.tile === undefined || !this.preview) return undefined;
    const [from, to] = [this.before.get(this.tile)!, this.preview.get(this.tile)!];
    return from.column === to.column && from.row === to.row ? undefined : to;
  }

  /** What the tiles cover, and have covered before one was taken; one cell at least. */
  get extent(): Span {
    const places = [...this.layout.values(), ...(this.tile === undefined ? [] : this.before.values())];
    return {
      columns: Math.max(1, ...places.map(({ column, columns }) => column + columns)),
      rows: Math.max(1, ...places.map(({ row, rows }) => row + rows)),
    };
  }

  /** False when the tile can't be moved, or another one is in hand. */
  take(tile: number): boolean {
    const { layout, canPlace } = this.dashboard;
    const place = layout.get(tile);
    if (this.tile !== undefined || !canPlace || !place) return false;
    this.tile = this.dropped = tile;
    this.before = layout;
    this.target = place;
    return true;
  }

  /** Tells where the tile's corner is, in cells. The others are arranged anew only when that means another cell. */
  carry(column: number, row: number): void {
    if (this.tile === undefined) return;
    const { columns } = this.before.get(this.tile)!;
    const last = this.dashboard.isList ? listColumns - columns : Infinity;
    const target = {
      column: Math.min(nearest(column, this.target.column), last),
      row: nearest(row, this.target.row),
    };
    if (target.column === this.target.column && target.row === this.target.row) return;
    this.target = target;
    this.preview = moveTile(this.before, this.tile, target.column, target.row);
  }

  /** Moves a tile by the arrow keys, as far as it takes to change the board. */
  step(tile: number, across: number, down: number): void {
    if (!this.take(tile)) return;
    const { column, row } = this.target;
    const { columns, rows } = this.extent;
    for (let far = 1; far <= Math.max(columns, rows) && !this.landing; far++)
      this.carry(column + far * across, row + far * down);
    this.drop();
  }

  /** The tile is held where it can't land. */
  leave(): void {
    if (!this.preview) return;
    this.target = this.before.get(this.tile!)!;
    this.preview = undefined;
  }

  drop(): void {
    if (this.preview) this.dashboard.place(this.preview);
    this.end();
  }

  /** Puts the tile back. */
  end(): void {
    this.tile = this.preview = undefined;
  }
}

const nearest = (place: number, last: number) =>
  Math.abs(place - last) > enough ? Math.max(0, Math.round(place)) : last;
