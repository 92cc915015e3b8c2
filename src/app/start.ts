import { when } from 'mobx';
import { failureText } from '../core/api/errorTexts';
import { newCabinetAddress } from '../core/api/servers';
import type { App } from '../core/app';
import { pointerForServer } from '../core/catalog/pointer';
import type { JsonMap } from '../core/json/json';
import { accountKey } from '../core/settings/accountKey';
import { translate } from '../core/texts/translate';
import { followSettings } from './appearance';
import { readAnnouncement } from './maintenance';
import type { Opening } from './opening';

/** How long the start waits for the cloud's answer to a link, in milliseconds. */
const linkTimeout = 3000;
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

type LinkOpening = Pick<Opening, 'openLink' | 'isOfAccount'>;

/** Collects the links that arrive before they can be opened. Later ones open at once. */
function collectLinks({ platform }: App, opening: LinkOpening) {
  const earlyLinks: string[] = [];
  let handleLink = (link: string): void => void earlyLinks.push(link);
  platform.links.listen((link) => handleLink(link));
  return {
    hasAccountLink: () => earlyLinks.some((link) => opening.isOfAccount(link)),
    openAll(): Promise<unknown> {
      handleLink = (link) => void opening.openLink(link);
      return Promise.all(earlyLinks.map((link) => opening.openLink(link)));
    },
  };
}

/**
 * Prepares the first page: settings, texts, catalog, and who is signed in. If the board of the last run is known,
 * doesn't wait for the cloud. `firstPageRendered` resolves once a page is drawn.
 */
export async function start(
  app: App,
  opening: LinkOpening,
  showAnnouncement: (notice: JsonMap) => Promise<void>,
  firstPageRendered?: Promise<unknown>,
): Promise<void> {
  const { platform, settings, catalogs, session, lastBoard } = app;
  const links = collectLinks(app, opening);
  platform.requestOrientation('portrait');
  const announcement = readAnnouncement(platform.http);

  await app.oldData.move();
  await Promise.all([settings.load(), lastBoard.load()]);
  // Gives the first page the colours of its cabinet.
  session.connect();
  const catalogPointer = pointerForServer(settings.current.localSystemUrl || newCabinetAddress(settings.current));
  const appReady = Promise.all([followSettings(app), catalogs.start(catalogPointer)]).then(() => ({
    // In an object, since `appReady` would wait for a bare promise.
    linksOpened: links.openAll(),
  }));
  const restoreSession = async () => {
    // The cloud is asked while the rest loads.
    if (!links.hasAccountLink()) return session.restore(appReady, lastBoard.outline && firstPageRendered);
    // The link goes first, since it may end the session.
    const { linksOpened } = await appReady;
    await Promise.race([linksOpened, pause(linkTimeout)]);
    return session.restore();
  };
  /** Resolves once the user has closed the announcement, if there is one. */
  const announce = async () => {
    const [notice] = await Promise.all([announcement, appReady]);
    if (notice) await showAnnouncement(notice);
    return notice;
  };
  const sessionRestored = restoreSession();
  const sessionKnown = Promise.race([sessionRestored, when(() => session.state !== 'starting')]);
  const [notice] = await Promise.all([announce(), sessionKnown]);
  if (notice) {
    // Maintenance may have failed the first check, and be over by now. A home that can open doesn't wait.
    app.notices.hide();
    const sessionChecked = sessionRestored.then(() => session.restore());
    if (session.state !== 'signedIn') await sessionChecked;
  }
  // If signed in, the home's requests go first; the home looks for a newer catalog itself.
  if (session.state !== 'signedIn') void catalogs.checkForUpdate();
}

/** Reloads the page when another window of the browser signs in or out. */
export function followOtherWindows({ platform }: App): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  // Runs before the pages' listeners: their question about unsaved changes could keep a signed-out home open.
  addEventListener('beforeunload', (event) => isOver && event.stopImmediatePropagation());
  platform.preferences.onChangeElsewhere(accountKey, () => {
    // Debounced, since a sign-in removes the old account before it writes the new one.
    clearTimeout(timer);
    timer = setTimeout(() => {
      isOver = true;
      // The address may name an object that the next account doesn't have.
      platform.address.show('/');
      location.reload();
    }, 1000);
  });
}

/** Offers to reload the page when a newer release has removed a file that this one still has to load. */
export function followReleases({ notices }: App): void {
  addEventListener('vite:preloadError', async ({ payload }) => {
    // Views can show this message to the user; the browser's own one names the file.
    payload.message = failureText(payload);
    const newPage = await fetch('/', { cache: 'no-store' }).then((answer) => answer.text(), String);
    const [newestScript] = /\/assets\/index-[^"]+/.exec(newPage) ?? [];
    if (!newestScript || document.querySelector(`script[src="${newestScript}"]`)) return;
    const title = translate('start.newRelease');
    notices.show({ title, tone: 'warning', onTap: () => location.reload() }, 10);
  });
}

/** Records uncaught errors for support. */
export function recordUncaught(app: App): void {
  addEventListener('error', ({ error, message }) => {
    // WebKit's harmless message about a size that is reported one frame later.
    if (!message.startsWith('ResizeObserver loop completed')) app.errors.record(error ?? message);
  });
  addEventListener('unhandledrejection', ({ reason }) => app.errors.record(reason));
}
