import { reaction, when } from 'mobx';
import { createRoot } from 'react-dom/client';
import { AccountHub } from './app/accountHub';
import { MaintenancePage } from './app/MaintenancePage';
import { showServerMessages } from './app/notices/ServerMessageDialog';
import { Opening } from './app/opening';
import { Root } from './app/Root';
import { makeRoutes, redirect } from './app/routes';
import { followOtherWindows, followReleases, recordUncaught, start } from './app/start';
import styles from './app/start.module.css';
import tabIcon from './app/tabIcon.svg';
import { App } from './core/app';
import type { JsonMap } from './core/json/json';
import { accountKey } from './core/settings/accountKey';
import { devicePlatform } from './platform/devicePlatform';
import { loadShapes } from './ui/icons/Icon';
import { lazy, preload } from './ui/navigation/lazy';
import { AppNavigator } from './ui/navigation/navigator';
import { askForFonts } from './ui/theme/askForFonts';
import { Theme } from './ui/theme/theme';

const SignInRequired = lazy(() => import('./features/signIn/SignInRequired'));

// Removes the page's error handler, which was for a start that fails earlier.
window.onerror = null;

let app: App | undefined;
const root = createRoot(document.getElementById('root')!, { onCaughtError: (error) => app?.errors.record(error) });

// Not awaited: page code that loads meanwhile imports this module, and would wait for it.
begin().catch((error: unknown) => {
  app?.errors.record(error);
  app?.platform.hideSplash();
  root.render(<p className={styles.failure}>{`Не удалось запустить приложение.\n${error}`}</p>);
});

async function begin(): Promise<void> {
  app = new App(await devicePlatform(), new Theme());
  recordUncaught(app);
  followOtherWindows(app);
  followReleases(app);
  await open(app);
}

async function open(app: App): Promise<void> {
  const { platform, session, messages } = app;
  const navigator = new AppNavigator();
  const hub = new AccountHub(app);
  const routes = makeRoutes(app, hub);
  // Loads the home's code in parallel to settings, texts and catalog.
  void platform.preferences.readText(accountKey).then((account) => {
    if (account) void hub.load();
  });
  when(
    () => session.account !== undefined,
    () => {
      void loadShapes();
      askForFonts(document.documentElement.lang);
    },
  );
  const opening = new Opening(app, navigator);
  app.pushes.onTap(({ data }) => void opening.openPush(data, 'opened'));
  let markRendered = () => {};
  const rendered = new Promise<void>((resolve) => (markRendered = resolve));
  void rendered.then(() => document.querySelector('link[rel=icon]')?.setAttribute('href', tabIcon));
  const showNotice = (notice: JsonMap) => {
    platform.hideSplash();
    markRendered();
    return new Promise<void>((resolve) => root.render(<MaintenancePage notice={notice} close={resolve} />));
  };
  await start(app, opening, showNotice, rendered);

  navigator.connect({
    routes,
    redirect: (address) => redirect(address, app),
    session: () => session.counter,
    address: platform.address,
    back: platform.back,
    exit: () => platform.exit(),
  });
  showServerMessages(messages, navigator);
  navigator.go(platform.address.initialAddress);
  // The home's requests begin before it is shown, so one may have been refused already.
  reaction(
    () => session.needsSignIn,
    (isNeeded) => isNeeded && void navigator.push(SignInRequired, {}),
    { fireImmediately: true },
  );
  // The splash screen stays until there is a page to show.
  if (navigator.top) await preload(navigator.top.View);
  root.render(<Root app={app} hub={hub} navigator={navigator} onRendered={markRendered} />);
}
