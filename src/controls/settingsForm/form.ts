import type { ReactNode } from 'react';
import type { MenuControl } from '../../core/catalog/menu';
import type { Json } from '../../core/json/json';
import type { Option } from '../../ui/choices/ChoiceList';

/** The behaviour and content that the app adds to a row of the catalog. */
export interface ItemHandler {
  /** The text at the end of the row. */
  value?(): string;
  /** Replaces the catalog's description. */
  description?(): string | undefined;
  /** Shown instead of the name of a select's chosen option. */
  chosen?(value: Json): ReactNode;
  trailing?(): ReactNode;
  /** Shown below each option of a select, or below the row itself. */
  below?(value: Json): ReactNode;
  onPress?(): unknown;
  /** For a value that is kept on the phone. */
  local?: {
    get(): Json;
    set(value: Json): Promise<void>;
    /** Converts the value for the document, if it is stored there, too. */
    stored?(value: Json): Json;
  };
}

export interface FormField {
  /** "settings." and the item's key. */
  id?: string;
  title: string;
  description?: string;
  /** The title of a card, which consecutive fields with the same group share. An empty one isn't shown. */
  group?: string;
  /** The value's path in the document. */
  path?: string;
  kind: MenuControl;
  options?: readonly Option<Json>[];
  connected?: string;
  disconnected?: string;
  icon?: string;
  style?: 'link' | 'danger';
  /** For a row with an action; true by default. */
  hasChevron?: boolean;
  /** A small button at the end of the row. */
  trailing?: { icon: string; label: string; onPress: () => unknown };
  handler?: ItemHandler;
}

export interface FormSection {
  /** "settings.section." and the section's key. */
  id: string;
  caption?: string;
  description?: string;
  icon?: string;
  /** Shown above the section's first card, instead of the caption. */
  banner?: () => ReactNode;
  fields: readonly FormField[];
  /** Shows a single row, which opens the section on its own page. */
  isCollapsed: boolean;
}
