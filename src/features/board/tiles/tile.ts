import { computed, compareStructural } from 'mobx';
import { createContext, type ComponentType, useContext } from 'react';
import type { ObjectWidget, TilePreset } from '../../../core/catalog/widgets';
import type { CloudObject } from '../../../core/objects/cloudObject';

/**
 * 'editing' and 'preview' are inert; 'demo' works like 'live', on commands that stay in the app. Of a 'recalled' object
 * only the name is known yet.
 */
export type TileMode = 'live' | 'editing' | 'preview' | 'demo' | 'recalled';

/** One tile as the pieces of its face see it. */
export interface TileFrame {
  readonly object: CloudObject;
  /** In cells of the grid. */
  readonly columns: number;
  readonly rows: number;
  /** In pixels of the face, before the frame enlarges or reduces it as a whole. */
  readonly width: number;
  readonly height: number;
  readonly mode: TileMode;
  /** Texts are so large that some things no longer fit side by side. */
  readonly isCramped: boolean;
  /** Begins the identifiers of its controls: "dashboard.command.33.2". */
  readonly commandId: string;
  /** What a tap beside all controls does. */
  readonly onTap?: () => void;
}

/** What a face gets as props. */
export interface TileView extends TileFrame {
  readonly preset: TilePreset;
  /** What the catalog says of the tiles of the object's type. */
  readonly widget: ObjectWidget;
}

/** The icons that tell in which modes an object is. */
export interface ModeIconsLook {
  size: number;
  /** Only those of this icon, such as "faucet". */
  only?: string;
  id?: string;
}

/** A kind of tile: a file of `faces/` exports one as `face`. */
export interface Face {
  /** An observer. What it draws gets the tile by `useTile()`. */
  View: ComponentType<TileView>;
  /** A low header. */
  isSmall?(preset: number): boolean;
  /** The mode icons of the header, if it has some. */
  modeIcons?(preset: number, object: CloudObject): ModeIconsLook | undefined;
  /** Whether it leaves room for the chart of its preset; it does if nothing is said. */
  hasChart?(preset: number, object: CloudObject): boolean;
  /** The background doesn't tell the state. */
  isPlain?: boolean;
}

export const TileContext = createContext<TileFrame | undefined>(undefined);

/** The tile around this view. */
export function useTile(): TileFrame {
  const tile = useContext(TileContext);
  if (!tile) throw new Error('No tile around this view');
  return tile;
}

/** Reads something of another object: the tile is drawn again only when the answer changes. */
export const steady = <T>(read: () => T): T => computed(read, { equals: compareStructural }).get();
