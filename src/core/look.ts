/** Name and colours of the maker or of a partner. */
export interface Brand {
  key: 'default' | 'vireo';
  name: string;
  colour: string;
  /** In the dark, if it differs. */
  darkColour?: string;
}

export interface Appearance {
  /** Light, if neither the user nor the phone has a say. */
  brightness?: 'light' | 'dark';
  accent?: string;
  partnerId?: string;
  isPartner?: boolean;
  cabinet: 'old' | 'new';
  phoneScale: number;
  textScale: number;
}

/** What the app looks like; `ui/theme` makes it so. */
export interface Look {
  readonly isDark: boolean;
  readonly brand: Brand;
  apply(appearance: Appearance): void;
}
