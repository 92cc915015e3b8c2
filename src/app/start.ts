import type { App } from '../core/app';
import { pointerForServer } from '../core/catalog/pointer';
import { followSettings } from './appearance';

/** What must have happened before the first page: settings, texts, catalog, and who is signed in. */
export async function start(app: App): Promise<void> {
  app.platform.fixPortrait();
  await app.oldData.move();
  await app.settings.load();
  await followSettings(app);
  const { catalogs } = app;
  await catalogs.start(pointerForServer(app.settings.current.serverUrl ?? ''));
  if (catalogs.selection === 'auto') void catalogs.check(catalogs.pointer!);
  await app.session.restore();
}

/** What nobody has caught is on record for support. */
export function recordUncaught(app: App): void {
  addEventListener('error', ({ error, message }) => app.errors.record(error ?? message));
  addEventListener('unhandledrejection', ({ reason }) => app.errors.record(reason));
}
