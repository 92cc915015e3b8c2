import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { I18nProvider } from 'react-aria-components/I18nProvider';
import type { App } from '../core/app';
import { AppContext, ConnectionContext, HubContext } from '../ui/appContext';
import { locale } from '../ui/dates/timeText';
import type { AppNavigator } from '../ui/navigation/navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import type { AccountHub } from './accountHub';
import { beginWithFirstPage } from './home/begin';
import { NoticeOverlay } from './notices/NoticeOverlay';
import { followSearchKeys } from './searchKeys';

interface RootProps {
  app: App;
  hub: AccountHub;
  navigator: AppNavigator;
  /** Called when the first page has been rendered. */
  onRendered: () => void;
}

/** The root component. */
export const Root = observer(function Root({ app, hub, navigator, onRendered }: RootProps) {
  useEffect(() => {
    app.platform.hideSplash();
    onRendered();
  }, [app, onRendered]);
  useEffect(() => followSearchKeys(app, navigator), [app, navigator]);
  useEffect(() => beginWithFirstPage(app, hub, navigator), [app, hub, navigator]);
  // Styles fade old values while the connection is lost.
  useEffect(() => autorun(() => document.documentElement.toggleAttribute('data-lost', app.connection.isLost)), [app]);
  return (
    <I18nProvider locale={locale()}>
      <AppContext value={app}>
        <ConnectionContext value={app.connection}>
          <HubContext value={hub.last}>
            <NavigatorView navigator={navigator} />
          </HubContext>
        </ConnectionContext>
        <NoticeOverlay notices={app.notices} foreground={app.foreground} />
      </AppContext>
    </I18nProvider>
  );
});
