import { when } from 'mobx';
import type { App } from '../core/app';
import { pointerForServer } from '../core/catalog/pointer';
import type { JsonMap } from '../core/json/json';
import { followSettings } from './appearance';
import { accountLinkIn, type Opening } from './opening';
import { readAnnouncement } from './maintenance';

/** What must have happened before the first page: settings, texts, catalog, and who is signed in. */
export async function start(
  app: App,
  opening: Opening,
  showAnnouncement: (notice: JsonMap) => Promise<void>,
): Promise<void> {
  const { platform, settings, catalogs, session, login } = app;
  const early: string[] = [];
  let open = (link: string): void => void early.push(link);
  platform.links.listen((link) => open(link));
  platform.fixPortrait();
  const announced = readAnnouncement(platform.http);

  await app.oldData.move();
  await settings.load();
  await followSettings(app);
  await catalogs.start(pointerForServer(settings.current.serverUrl ?? ''));
  if (catalogs.selection === 'auto') void catalogs.check(catalogs.pointer!);

  const accountLink = early.map((link) => accountLinkIn(new URL(link))).findLast(Boolean);
  const restore = async () => {
    if (!accountLink) return session.restore();
    void login.openLink(accountLink);
    await when(() => session.state !== 'starting');
  };
  const restored = restore();
  const notice = await announced;
  if (notice) await showAnnouncement(notice);
  await restored;
  if (notice && !accountLink) await session.restore();

  open = (link) => opening.openLink(link);
  for (const link of early) if (!accountLinkIn(new URL(link))) open(link);
}

/** What nobody has caught is on record for support. */
export function recordUncaught(app: App): void {
  addEventListener('error', ({ error, message }) => app.errors.record(error ?? message));
  addEventListener('unhandledrejection', ({ reason }) => app.errors.record(reason));
}
