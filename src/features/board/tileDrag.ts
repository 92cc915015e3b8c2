import { makeAutoObservable, observableRef } from 'mobx';
import type { Dashboard } from '../../core/board/dashboard';
import { type GridLayout, listColumns, moveTile, type Placement, type Span } from '../../core/board/layout';

/** How many cells a tile has to move to take another one. More than half, so that it doesn't flicker at a border. */
const moveThreshold = 0.6;

/** The drag of a tile, with a preview of how the others make room for it. */
export class TileDrag {
  /** The id of the dragged tile. */
  draggedId: number | undefined = undefined;
  /** The id of the last dragged tile, which is placed without the animation of the others. */
  droppedId: number | undefined = undefined;
  /** The layout if the tile is dropped now. */
  private previewLayout: GridLayout | undefined = undefined;
  private initialLayout: GridLayout = new Map();
  private targetCell = { column: 0, row: 0 };

  constructor(private readonly dashboard: Pick<Dashboard, 'layout' | 'isList' | 'canPlace' | 'setLayout'>) {
    makeAutoObservable<TileDrag, 'dashboard' | 'previewLayout' | 'initialLayout' | 'targetCell'>(this, {
      dashboard: false,
      previewLayout: observableRef,
      initialLayout: false,
      targetCell: false,
    });
  }

  get layout(): GridLayout {
    return this.previewLayout ?? this.dashboard.layout;
  }

  /** Where the tile lands if it is dropped now; undefined if that is its old place. */
  get landing(): Placement | undefined {
    if (this.draggedId === undefined || !this.previewLayout) return undefined;
    const [from, to] = [this.initialLayout.get(this.draggedId)!, this.previewLayout.get(this.draggedId)!];
    return from.column === to.column && from.row === to.row ? undefined : to;
  }

  /** The area that the tiles cover, or covered before the drag; at least one cell. */
  get extent(): Span {
    const placements = [...this.layout.values(), ...(this.draggedId === undefined ? [] : this.initialLayout.values())];
    return {
      columns: Math.max(1, ...placements.map(({ column, columns }) => column + columns)),
      rows: Math.max(1, ...placements.map(({ row, rows }) => row + rows)),
    };
  }

  /** Returns false if the tile can't be moved, or another one is being dragged. */
  start(tile: number): boolean {
    const { layout, canPlace } = this.dashboard;
    const placement = layout.get(tile);
    if (this.draggedId !== undefined || !canPlace || !placement) return false;
    this.draggedId = this.droppedId = tile;
    this.initialLayout = layout;
    this.targetCell = placement;
    return true;
  }

  /** Moves the tile's corner to a position in cells. The layout changes only with the cell. */
  moveTo(column: number, row: number): void {
    if (this.draggedId === undefined) return;
    const { columns } = this.initialLayout.get(this.draggedId)!;
    const lastColumn = this.dashboard.isList ? listColumns - columns : Infinity;
    const target = {
      column: Math.min(nearestCell(column, this.targetCell.column), lastColumn),
      row: nearestCell(row, this.targetCell.row),
    };
    if (target.column === this.targetCell.column && target.row === this.targetCell.row) return;
    this.targetCell = target;
    this.previewLayout = moveTile(this.initialLayout, this.draggedId, target.column, target.row);
  }

  /** Moves a tile with the arrow keys, as far as needed to change the layout. */
  moveByKey(tile: number, across: number, down: number): void {
    if (!this.start(tile)) return;
    const { column, row } = this.targetCell;
    const { columns, rows } = this.extent;
    for (let distance = 1; distance <= Math.max(columns, rows) && !this.landing; distance++)
      this.moveTo(column + distance * across, row + distance * down);
    this.drop();
  }

  /** Called while the tile is outside the board. */
  clearPreview(): void {
    if (!this.previewLayout) return;
    this.targetCell = this.initialLayout.get(this.draggedId!)!;
    this.previewLayout = undefined;
  }

  drop(): void {
    if (this.previewLayout) this.dashboard.setLayout(this.previewLayout);
    this.end();
  }

  /** Ends the drag and discards the preview. */
  end(): void {
    this.draggedId = this.previewLayout = undefined;
  }
}

const nearestCell = (position: number, lastCell: number) =>
  Math.abs(position - lastCell) > moveThreshold ? Math.max(0, Math.round(position)) : lastCell;
