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

/** So long a start waits for what the cloud says of a link. */
const linkPatience = 3000;
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/**
 * What must have happened before the first page: settings, texts, catalog, and who is signed in. A home that is known
 * from the last time doesn't wait for the cloud; `standing` ends once a page is drawn.
 */
export async function start(
  app: App,
  opening: Pick<Opening, 'openLink' | 'isOfAccount'>,
  showAnnouncement: (notice: JsonMap) => Promise<void>,
  standing?: Promise<unknown>,
): Promise<void> {
  const { platform, settings, catalogs, session, lastBoard } = app;
  const early: string[] = [];
  let open = (link: string): void => void early.push(link);
  platform.links.listen((link) => open(link));
  platform.turnScreen('portrait');
  const announced = readAnnouncement(platform.http);

  await app.oldData.move();
  await Promise.all([settings.load(), lastBoard.load()]);
  // The first page already has the colours of its cabinet.
  session.connect();
  const pointer = pointerForServer(settings.current.localSystemUrl || newCabinetAddress(settings.current));
  let opened: Promise<unknown> | undefined;
  const ready = Promise.all([followSettings(app), catalogs.start(pointer)]).then(() => {
    open = (link) => void opening.openLink(link);
    opened = Promise.all(early.map((link) => opening.openLink(link)));
  });
  // A link to an account comes first, for it may end the session. Else the cloud is asked while texts and catalog load.
  const restored = early.some((link) => opening.isOfAccount(link))
    ? ready.then(() => Promise.race([opened, pause(linkPatience)])).then(() => session.restore())
    : session.restore(ready, lastBoard.outline && standing);
  const decided = Promise.race([restored, when(() => session.state !== 'starting')]);

  const shown = Promise.all([announced, ready]).then(async ([notice]) => {
    if (notice) await showAnnouncement(notice);
    return notice;
  });
  const [notice] = await Promise.all([shown, decided]);
  if (notice) {
    // The maintenance may have stood in the way, and be over by now. A home that may open needn't wait for that.
    app.notices.hide();
    const checked = restored.then(() => session.restore());
    if (session.state !== 'signedIn') await checked;
  }
  // Whoever is signed in needs the line for the home first, which asks once it stands.
  if (session.state !== 'signedIn') void catalogs.followChannel();
}

/** When another window of the browser signs in or out, this one starts afresh. */
export function followOtherWindows({ platform }: App): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  // Heard before the pages' own: asked about what isn't saved, one could keep a home on show whose owner has signed out.
  addEventListener('beforeunload', (event) => isOver && event.stopImmediatePropagation());
  platform.preferences.onChangeElsewhere(accountKey, () => {
    // A sign-in removes the old account before it writes the new one.
    clearTimeout(timer);
    timer = setTimeout(() => {
      isOver = true;
      // The address may name an object that the next account doesn't have.
      platform.address.show('/');
      location.reload();
    }, 1000);
  });
}

/** A newer release can take away files that the running one has yet to load: whoever misses one is told what helps. */
export function followReleases({ notices }: App): void {
  addEventListener('vite:preloadError', async () => {
    const page = await fetch('/', { cache: 'no-store' }).then((answer) => answer.text(), String);
    const [newest] = /\/assets\/index-[^"]+/.exec(page) ?? [];
    if (!newest || document.querySelector(`script[src="${newest}"]`)) return;
    const title = translate('start.newRelease');
    notices.show({ title, tone: 'warning', onTap: () => location.reload() }, 10);
  });
}

/** What nobody has caught is on record for support. */
export function recordUncaught(app: App): void {
  addEventListener('error', ({ error, message }) => {
    // WebKit's word for a size that is told one frame later
    if (!message.startsWith('ResizeObserver loop completed')) app.errors.record(error ?? message);
  });
  addEventListener('unhandledrejection', ({ reason }) => app.errors.record(reason));
}
