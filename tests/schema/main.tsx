// The app's services with one page: the schema version, or a gallery if the address has a control or tiles.
import { createRoot } from 'react-dom/client';
import { followSettings } from '../../src/app/appearance';
import { App } from '../../src/core/app';
import { pointerOf } from '../../src/core/catalog/pointer';
import { Hub } from '../../src/core/hub';
import GalleryPage from '../../src/features/gallery/GalleryPage';
import TileGalleryPage from '../../src/features/gallery/TileGalleryPage';
import SchemaVersionPage from '../../src/features/schema/SchemaVersionPage';
import { browserPlatform } from '../../src/platform/browserPlatform';
import { AppContext, HubContext } from '../../src/ui/appContext';
import { AppNavigator, route } from '../../src/ui/navigation/navigator';
import { NavigatorView } from '../../src/ui/navigation/NavigatorView';
import { Theme } from '../../src/ui/theme/theme';

const app = new App(browserPlatform(), new Theme());
const { platform, settings, catalogs } = app;
await settings.load();
await followSettings(app);
await catalogs.start(pointerOf('stable'));

const query = new URLSearchParams(location.search);
const page = query.has('control') ? GalleryPage : query.has('tiles') ? TileGalleryPage : SchemaVersionPage;
const navigator = new AppNavigator();
navigator.connect({
  routes: () => route('page', page, {}),
  redirect: (address) => address,
  session: () => 0,
  address: platform.address,
  back: platform.back,
  exit() {},
});
navigator.go(platform.address.initialAddress);
createRoot(document.getElementById('root')!).render(
  <AppContext value={app}>
    <HubContext value={new Hub(app)}>
      <NavigatorView navigator={navigator} />
    </HubContext>
  </AppContext>,
);
