/** Name and colours of the maker or of a partner. */
export interface Brand {
  key: 'default' | 'vireo';
  name: string;
  colour: string;
  /** For the dark theme, if it differs. */
  darkColour?: string;
}

export interface Appearance {
  /** Light unless the user or the phone chooses. */
  brightness?: 'light' | 'dark';
  accent?: string;
  partnerId?: string;
  isPartner?: boolean;
  cabinet: 'old' | 'new';
  phoneScale: number;
  textScale: number;
}

/** The app's theme; `ui/theme` implements it. */
export interface Look {
  readonly isDark: boolean;
  readonly brand: Brand;
  apply(appearance: Appearance): void;
}
