import { makeAutoObservable, observableRef } from 'mobx';
import type { Dashboard } from '../../core/board/dashboard';
import { type GridLayout, listColumns, moveTile, type Placement, type Span } from '../../core/board/layout';

/** How many cells a tile has to move to take another one. More than half, so that it doesn't flicker at a border. */
const threshold = 0.6;

/** The drag of a tile, with a preview of how the others make room for it. */
export class TileDrag {
  /** The id of the dragged tile. */
  tile: number | undefined = undefined;
  /** The id of the last dragged tile, which is placed without the animation of the others. */
  dropped: number | undefined = undefined;
  /** The layout if the tile is dropped now. */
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

  /** Where the tile lands if it is dropped now; undefined if that is its old place. */
  get landing(): Placement | undefined {
    if (this.tile === undefined || !this.preview) return undefined;
    const [from, to] = [this.before.get(this.tile)!, this.preview.get(this.tile)!];
    return from.column === to.column && from.row === to.row ? undefined : to;
  }

  /** The area that the tiles cover, or covered before the drag; at least one cell. */
  get extent(): Span {
    const places = [...this.layout.values(), ...(this.tile === undefined ? [] : this.before.values())];
    return {
      columns: Math.max(1, ...places.map(({ column, columns }) => column + columns)),
      rows: Math.max(1, ...places.map(({ row, rows }) => row + rows)),
    };
  }

  /** Returns false if the tile can't be moved, or another one is being dragged. */
  take(tile: number): boolean {
    const { layout, canPlace } = this.dashboard;
    const place = layout.get(tile);
    if (this.tile !== undefined || !canPlace || !place) return false;
    this.tile = this.dropped = tile;
    this.before = layout;
    this.target = place;
    return true;
  }

  /** Moves the tile's corner to a position in cells. The layout changes only with the cell. */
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

  /** Moves a tile with the arrow keys, as far as needed to change the layout. */
  step(tile: number, across: number, down: number): void {
    if (!this.take(tile)) return;
    const { column, row } = this.target;
    const { columns, rows } = this.extent;
    for (let far = 1; far <= Math.max(columns, rows) && !this.landing; far++)
      this.carry(column + far * across, row + far * down);
    this.drop();
  }

  /** Called while the tile is outside the board. */
  leave(): void {
    if (!this.preview) return;
    this.target = this.before.get(this.tile!)!;
    this.preview = undefined;
  }

  drop(): void {
    if (this.preview) this.dashboard.place(this.preview);
    this.end();
  }

  /** Ends the drag and discards the preview. */
  end(): void {
    this.tile = this.preview = undefined;
  }
}

const nearest = (place: number, last: number) =>
  Math.abs(place - last) > threshold ? Math.max(0, Math.round(place)) : last;
