import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo } from 'react';
import type { App } from '../../core/app';
import { AppContext, useApp } from '../../ui/appContext';
import { tokens } from '../../ui/theme/tokens';
import styles from './gallery.module.css';

interface OwnLookProps {
  isDark: boolean;
  textScale: number;
  /** By default, as in the user's settings. */
  fixedTileScale?: boolean;
  children: ReactNode;
}

/** Gives a page its own theme and text scale, independent of the rest of the app. */
export const OwnLook = observer(function OwnLook({ isDark, textScale, fixedTileScale, children }: OwnLookProps) {
  const app = useApp();
  const { brand } = app.theme;
  const chosen = app.settings.current;
  const fixed = fixedTileScale ?? chosen.fixedTileScale;
  const ownApp = useMemo<App>(
    () =>
      over(app, {
        theme: over(app.theme, { isDark }),
        settings: over(app.settings, { current: { ...chosen, fixedTileScale: fixed } }),
        platform: over(app.platform, { screen: over(app.platform.screen, { textScale }) }),
      }),
    [app, chosen, isDark, textScale, fixed],
  );
  const colours = tokens({
    isDark,
    brand,
    accent: chosen.accent,
    cabinet: app.access.cabinet,
    phoneScale: textScale,
    textScale: 1,
  });
  return (
    <AppContext value={ownApp}>
      <div className={styles.gallery} style={{ ...colours, colorScheme: isDark ? 'dark' : 'light' }}>
        {children}
      </div>
    </AppContext>
  );
});

/** An object that inherits from `base` and overrides some members. Assigning them would call the setters of `base`. */
function over<T extends object>(base: T, members: Partial<T>): T {
  return Object.create(base, Object.getOwnPropertyDescriptors(members));
}
