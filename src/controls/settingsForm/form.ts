import type { ReactNode } from 'react';
import type { MenuControl } from '../../core/catalog/menu';
import type { Json } from '../../core/json/json';
import type { Option } from '../../ui/choices/ChoiceList';

/** What a row does and shows beside what the catalog says of it. */
export interface ItemHandler {
  /** The text at the end of the row. */
  value?(): string;
  trailing?(): ReactNode;
  /** Stands under each option of a choice, or under the row itself. */
  below?(value: Json): ReactNode;
  onPress?(): unknown;
  /** For a value that is kept on the phone. */
  local?: {
    get(): Json;
    set(value: Json): Promise<void>;
    /** How the document has it, for a value that stands there too. */
    stored?(value: Json): Json;
  };
}

export interface FormField {
  /** "settings." and the item's key. */
  id?: string;
  title: string;
  description?: string;
  /** Fields that follow each other with the same one share a card. An empty one gives a card without a title. */
  group?: string;
  /** Where the value stands in the document. */
  path?: string;
  kind: MenuControl;
  options?: readonly Option<Json>[];
  connected?: string;
  disconnected?: string;
  icon?: string;
  style?: 'link' | 'danger';
  /** For a row that acts; it has one unless this says no. */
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
  /** Stands above the section's first card, in place of its caption. */
  banner?: () => ReactNode;
  fields: readonly FormField[];
  /** One row, which opens the section on a page of its own. */
  isCollapsed: boolean;
}
