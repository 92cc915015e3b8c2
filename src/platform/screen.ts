import { action, observable } from 'mobx';

/** Size, brightness and text size of the screen. Observable. */
export interface ScreenState {
  readonly width: number;
  readonly height: number;
  readonly isDark: boolean;
  /** The phone's own text size; 1 in a browser. */
  readonly textScale: number;
}

export function pageScreen(): ScreenState & { textScale: number } {
  const darkScheme = matchMedia('(prefers-color-scheme: dark)');
  const state = observable({ width: innerWidth, height: innerHeight, isDark: darkScheme.matches, textScale: 1 });
  addEventListener(
    'resize',
    action(() => Object.assign(state, { width: innerWidth, height: innerHeight })),
  );
  darkScheme.addEventListener(
    'change',
    action(() => (state.isDark = darkScheme.matches)),
  );
  return state;
}
