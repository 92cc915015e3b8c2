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
  const userSettings = app.settings.current;
  const isScaleFixed = fixedTileScale ?? userSettings.fixedTileScale;
  const ownApp = useMemo<App>(
    () =>
      overriding(app, {
        theme: overriding(app.theme, { isDark }),
        settings: overriding(app.settings, { current: { ...userSettings, fixedTileScale: isScaleFixed } }),
        platform: overriding(app.platform, { screen: overriding(app.platform.screen, { textScale }) }),
      }),
    [app, userSettings, isDark, textScale, isScaleFixed],
  );
  const colours = tokens({
    isDark,
    brand,
    accent: userSettings.accent,
    cabinet: app.access.cabinet,
    phoneScale: textScale,
    textScale: 1,
  });
  return (
    <AppContext value={ownApp}>
      <div className={styles.gallery} style={colours} data-brightness={isDark ? 'dark' : 'light'}>
        {children}
      </div>
    </AppContext>
  );
});

/** An object that inherits from `base` and overrides some members. Assigning them would call the setters of `base`. */
function overriding<T extends object>(base: T, members: Partial<T>): T {
  return Object.create(base, Object.getOwnPropertyDescriptors(members));
}
