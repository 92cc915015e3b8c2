import { createRoot } from 'react-dom/client';
import { Root } from './app/Root';
import { redirect, routes } from './app/routes';
import { recordUncaught, start } from './app/start';
import { App } from './core/app';
import { devicePlatform } from './platform/devicePlatform';
import { AppNavigator } from './ui/navigation/navigator';
import { Theme } from './ui/theme/theme';

const app = new App(await devicePlatform(), new Theme());
recordUncaught(app);
const navigator = new AppNavigator();
await start(app);
navigator.connect({
  routes: (address) => routes(address, app.catalogs.current.menu),
  redirect: (address) => redirect(address, app),
  session: () => app.session.counter,
  address: app.platform.address,
  back: app.platform.back,
  exit: () => app.platform.exit(),
});
navigator.go(app.platform.address.first);
createRoot(document.getElementById('root')!).render(<Root app={app} navigator={navigator} />);
