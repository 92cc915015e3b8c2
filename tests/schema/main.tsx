// The app's own services with one page: the schema's version, or the gallery if the address names a control.
import { createRoot } from 'react-dom/client';
import { followSettings } from '../../src/app/appearance';
import { App } from '../../src/core/app';
import { Hub } from '../../src/core/hub';
import { pointerOf } from '../../src/core/catalog/pointer';
import GalleryPage from '../../src/features/gallery/GalleryPage';
import SchemaVersionPage from '../../src/features/schema/SchemaVersionPage';
import { browserPlatform } from '../../src/platform/browserPlatform';
import { AppContext, HubContext } from '../../src/ui/appContext';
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
  routes: () =>
    place('page', new URLSearchParams(location.search).has('control') ? GalleryPage : SchemaVersionPage, {}),
  redirect: (address) => address,
  session: () => 0,
  address: platform.address,
  back: platform.back,
  exit() {},
});
navigator.go(platform.address.first);
createRoot(document.getElementById('root')!).render(
  <AppContext value={app}>
    <HubContext value={new Hub(app)}>
      <NavigatorView navigator={navigator} />
    </HubContext>
  </AppContext>,
);
