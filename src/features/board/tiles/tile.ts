import { computed, compareStructural } from 'mobx';
import { createContext, type ComponentType, useContext } from 'react';
import type { ObjectWidget, TilePreset } from '../../../core/catalog/widgets';
import type { CloudObject } from '../../../core/objects/cloudObject';

/**
 * 'editing' and 'preview' are inert. 'demo' is like 'live', but its commands stay in the app. 'recalled' shows only a
 * name kept from the last run.
 */
export type TileMode = 'live' | 'editing' | 'preview' | 'demo' | 'recalled';

/** The tile, as the components of its face see it. */
export interface TileFrame {
  readonly object: CloudObject;
  /** In cells of the grid. */
  readonly columns: number;
  readonly rows: number;
  /** In pixels of the face, before the whole tile is scaled. */
  readonly width: number;
  readonly height: number;
  readonly mode: TileMode;
  /** Whether texts are too large for some things to fit side by side. */
  readonly isCramped: boolean;
  /** The prefix of its controls' test ids: "dashboard.command.33.2". */
  readonly commandId: string;
  /** Called on a tap outside the controls. */
  readonly onTap?: () => void;
}

/** The props of a face. */
export interface TileView extends TileFrame {
  readonly preset: TilePreset;
  /** The catalog's entry for tiles of the object's type. */
  readonly widget: ObjectWidget;
}

/** How the icons of an object's modes are shown. */
export interface ModeIconsLook {
  size: number;
  /** Shows only the modes with this icon, such as "faucet". */
  onlyIcon?: string;
  id?: string;
}

/** Draws a kind of tile. Each file of `faces/` exports one as `face`. */
export interface Face {
  /** An observer. Its children get the tile from `useTile()`. */
  View: ComponentType<TileView>;
  /** Whether the header is low. */
  isSmall?(preset: number): boolean;
  /** The mode icons in the header, if any. */
  modeIcons?(preset: number, object: CloudObject): ModeIconsLook | undefined;
  /** Whether the preset's chart is shown; true by default. */
  hasChart?(preset: number, object: CloudObject): boolean;
  /** Whether the background ignores failures and lost connections. */
  isPlain?: boolean;
}

export const TileContext = createContext<TileFrame | undefined>(undefined);

/** The tile around this view. */
export function useTile(): TileFrame {
  const tile = useContext(TileContext);
  if (!tile) throw new Error('No tile around this view');
  return tile;
}

/** Reads a value in an observer, which is redrawn only if the value changes. */
export const computedValue = <T>(read: () => T): T => computed(read, { equals: compareStructural }).get();
