import { type ReactNode, useState } from 'react';
import { Foreground } from '../../src/core/api/foreground';
import type { App } from '../../src/core/app';
import { TurnedTile } from '../../src/core/board/turnedTile';
import { Charts } from '../../src/core/charts/charts';
import type { Hub } from '../../src/core/hub';
import type { Notices } from '../../src/core/notices';
import { AppContext, HubContext } from '../../src/ui/appContext';

interface TileStageProps {
  notices: Notices;
  foreground?: Foreground;
  isDark?: boolean;
  textScale?: number;
  children: ReactNode;
}

/** A stream that never sends a history. */
const silentStream = { isLost: false, follow: () => undefined, stop: () => undefined } as never;

/** Provides what tiles need of the app and of the account. */
export function TileStage(props: TileStageProps) {
  const { notices, foreground = new Foreground({ isActive: true }), isDark = false, textScale = 1, children } = props;
  const [app] = useState(() => {
    const settings = { current: { fixedTileScale: false } };
    const platform = { screen: { textScale } };
    return { access: { epoch: 0 }, notices, theme: { isDark }, settings, platform, foreground };
  });
  const [hub] = useState(() => ({
    charts: new Charts({ streams: { open: () => silentStream } } as never),
    dashboard: { turnedTile: new TurnedTile() },
    userSettings: { setpointStep: 0.5 },
  }));
  return (
    <AppContext value={app as unknown as App}>
      <HubContext value={hub as unknown as Hub}>{children}</HubContext>
    </AppContext>
  );
}
