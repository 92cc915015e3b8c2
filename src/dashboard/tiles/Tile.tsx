import type { TilePreset } from '../../core/catalog/widgets';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { TileMode } from './tile';

export interface TileProps {
  object: CloudObject;
  /** Without one the tile says that it can't be shown. */
  preset: TilePreset | undefined;
  /** In cells of the grid. */
  columns: number;
  rows: number;
  /** In pixels of the screen. */
  width: number;
  height: number;
  mode?: TileMode;
  /** The tile's id on the board. */
  id?: number;
  /** Offered in edit mode. */
  onRemove?: () => void;
}
