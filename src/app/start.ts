import { when } from 'mobx';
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

/**
 * Prepares the first page: settings, texts, catalog, and who is signed in. If the board of the last run is known,
 * doesn't wait for the cloud. `rendered` resolves once a page is drawn.
 */
export async function start(
  app: App,
  opening: Pick<Opening, 'openLink' | 'isOfAccount'>,
  showAnnouncement: (notice: JsonMap) => Promise<void>,
  rendered?: Promise<unknown>,
): Promise<void> {
  const { platform, settings, catalogs, session, lastBoard } = app;
  const earlyLinks: string[] = [];
  let openLink = (link: string): void => void earlyLinks.push(link);
  platform.links.listen((link) => openLink(link));
  platform.requestOrientation('portrait');
  const announcement = readAnnouncement(platform.http);

  await app.oldData.move();
  await Promise.all([settings.load(), lastBoard.load()]);
  // Gives the first page the colours of its cabinet.
  session.connect();
  const pointer = pointerForServer(settings.current.localSystemUrl || newCabinetAddress(settings.current));
  let linksOpened: Promise<unknown> | undefined;
  const ready = Promise.all([followSettings(app), catalogs.start(pointer)]).then(() => {
    openLink = (link) => void opening.openLink(link);
    linksOpened = Promise.all(earlyLinks.map((link) => opening.openLink(link)));
  });
  // A link to an account goes first, since it may end the session. Otherwise the cloud is asked while the rest loads.
  const restored = earlyLinks.some((link) => opening.isOfAccount(link))
    ? ready.then(() => Promise.race([linksOpened, pause(linkTimeout)])).then(() => session.restore())
    : session.restore(ready, lastBoard.outline && rendered);
  const sessionKnown = Promise.race([restored, when(() => session.state !== 'starting')]);

  const announcementClosed = Promise.all([announcement, ready]).then(async ([notice]) => {
    if (notice) await showAnnouncement(notice);
    return notice;
  });
  const [notice] = await Promise.all([announcementClosed, sessionKnown]);
  if (notice) {
    // Maintenance may have failed the first check, and be over by now. A home that can open doesn't wait.
    app.notices.hide();
    const checked = restored.then(() => session.restore());
    if (session.state !== 'signedIn') await checked;
  }
  // If signed in, the home's requests go first; the home looks for a newer catalog itself.
  if (session.state !== 'signedIn') void catalogs.followChannel();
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
  addEventListener('vite:preloadError', async () => {
    const page = await fetch('/', { cache: 'no-store' }).then((answer) => answer.text(), String);
    const [newest] = /\/assets\/index-[^"]+/.exec(page) ?? [];
    if (!newest || document.querySelector(`script[src="${newest}"]`)) return;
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
