import { createContext, type ComponentType, useContext } from 'react';
import type { ObjectWidget, TilePreset } from '../../core/catalog/widgets';
import type { CloudObject } from '../../core/objects/cloudObject';

/** 'editing' and 'preview' are inert; 'demo' works like 'live', on commands that stay in the app. */
export type TileMode = 'live' | 'editing' | 'preview' | 'demo';

/** One tile as its face and the pieces of the face see it. */
export interface TileView {
  readonly object: CloudObject;
  readonly preset: TilePreset;
  /** What the catalog says of the tiles of the object's type. */
  readonly widget: ObjectWidget;
  /** In cells of the grid. */
  readonly columns: number;
  readonly rows: number;
  /** In pixels of the face, which the frame enlarges or reduces as a whole. */
  readonly width: number;
  readonly height: number;
  readonly mode: TileMode;
  /** The size of tile texts, 1 for the regular one. Styles have it as --text. */
  readonly textScale: number;
  /** The size of icons and controls, which grow half as much as texts. Styles have it as --control. */
  readonly controlScale: number;
}

/** The icons of the modes that an object is in, beside its name or in its body. */
export interface ModeIconsLook {
  size: number;
  /** Only the hot water's. */
  isHotWater?: boolean;
  id?: string;
}

/** A kind of tile: a file of `faces/` exports one as `face`. */
export interface Face {
  /** Gets the tile as props; what it draws gets it by `useTile()`. It is an observer. */
  View: ComponentType<TileView>;
  /** The view draws the `TileHeader` itself. */
  ownsHeader?(preset: number): boolean;
  /** A low header. */
  isSmall?(preset: number): boolean;
  /** The mode icons of the header, if it has some. */
  modeIcons?(preset: number, object: CloudObject): ModeIconsLook | undefined;
  /** The background doesn't tell the state. */
  isPlain?: boolean;
}

export const TileContext = createContext<TileView | undefined>(undefined);

/** The tile around this view. */
export function useTile(): TileView {
  const tile = useContext(TileContext);
  if (!tile) throw new Error('No tile around this view');
  return tile;
}
