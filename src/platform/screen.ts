/** Size, brightness and text size of the screen. Observable. */
export interface ScreenState {
  readonly width: number;
  readonly height: number;
  readonly isDark: boolean;
  /** The phone's own text size; 1 in a browser. */
  readonly textScale: number;
}
