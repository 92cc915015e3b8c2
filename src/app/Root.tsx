import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import type { App } from '../core/app';
import { AppContext } from '../ui/appContext';
import type { AppNavigator } from '../ui/navigation/navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import { NoticeOverlay } from './notices/NoticeOverlay';

/** Everything on screen. */
export const Root = observer(function Root({ app, navigator }: { app: App; navigator: AppNavigator }) {
  useEffect(() => app.platform.hideSplash(), [app]);
  return (
    <AppContext value={app}>
      <NavigatorView navigator={navigator} />
      <NoticeOverlay notices={app.notices} />
    </AppContext>
  );
});
