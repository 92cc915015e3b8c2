import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo } from 'react';
import type { App } from '../../core/app';
import { AppContext, useApp } from '../../ui/appContext';
import { tokens } from '../../ui/theme/tokens';
import styles from './gallery.module.css';

interface OwnLookProps {
  isDark: boolean;
  textScale: number;
  /** Tiles keep their size; without it as the user has chosen. */
  fixedTileScale?: boolean;
  children: ReactNode;
}

/** The page alone is light or dark and has its text size, whatever the app looks like. */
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

/** The same object with other members. They are defined, since assigning them would change the object itself. */
function over<T extends object>(base: T, members: Partial<T>): T {
  return Object.create(base, Object.getOwnPropertyDescriptors(members));
}
