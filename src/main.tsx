import { createRoot } from 'react-dom/client';
import { AccountHub } from './app/accountHub';
import { Root } from './app/Root';
import { makeRoutes, redirect } from './app/routes';
import { recordUncaught, start } from './app/start';
import { App } from './core/app';
import { devicePlatform } from './platform/devicePlatform';
import { AppNavigator } from './ui/navigation/navigator';
import { Theme } from './ui/theme/theme';

const app = new App(await devicePlatform(), new Theme());
recordUncaught(app);
const hub = new AccountHub(app);
const navigator = new AppNavigator();
await start(app);
navigator.connect({
  routes: makeRoutes(app, hub),
  redirect: (address) => redirect(address, app),
  session: () => app.session.counter,
  address: app.platform.address,
  back: app.platform.back,
  exit: () => app.platform.exit(),
});
navigator.go(app.platform.address.first);
const onCaughtError = (error: unknown) => app.errors.record(error);
createRoot(document.getElementById('root')!, { onCaughtError }).render(
  <Root app={app} hub={hub} navigator={navigator} />,
);
