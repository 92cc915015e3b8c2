// The app's own services with one page: the schema's version.
import { createRoot } from 'react-dom/client';
import { followSettings } from '../../src/app/appearance';
import { App } from '../../src/core/app';
import { pointerOf } from '../../src/core/catalog/pointer';
import SchemaVersionPage from '../../src/features/schema/SchemaVersionPage';
import { browserPlatform } from '../../src/platform/browserPlatform';
import { AppContext } from '../../src/ui/appContext';
import { AppNavigator, place } from '../../src/ui/navigation/navigator';
import { NavigatorView } from '../../src/ui/navigation/NavigatorView';
import { Theme } from '../../src/ui/theme/theme';

const app = new App(browserPlatform(), new Theme());
const { platform, settings, catalogs } = app;
await settings.load();
await followSettings(app);
await catalogs.start(pointerOf('stable'));

const navigator = new AppNavigator();
navigator.connect({
  routes: () => place('schema', SchemaVersionPage, {}),
  redirect: (address) => address,
  session: () => 0,
  address: platform.address,
  back: platform.back,
  exit() {},
});
navigator.go(platform.address.first);
createRoot(document.getElementById('root')!).render(
  <AppContext value={app}>
    <NavigatorView navigator={navigator} />
  </AppContext>,
);
