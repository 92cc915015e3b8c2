import { reaction, when } from 'mobx';
import type { App } from '../../core/app';
import { logLine } from '../../core/log/logLine';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { Services } from '../../ui/services';
import type { AccountHub } from '../accountHub';
import { redirect } from '../routes';

/** A task that starts once per sign-in, when the first page has settled. The returned function runs at the sign-out. */
export type HomeTask = (services: Services) => void | (() => void);

const taskFiles = import.meta.glob<{ default: HomeTask }>(['./begin/*.ts', '!**/*.test.ts']);

/** How long the first tiles have priority, in milliseconds. */
const tilesTimeout = 3000;
/** Time for drawing the first tiles, in milliseconds. */
const drawingTime = 300;

/** Starts the tasks with the first page of each sign-in, until the returned function is called. */
export function beginWithFirstPage(app: App, hub: Pick<AccountHub, 'current'>, navigator: AppNavigator): () => void {
  const isSettled = () => {
    const { address, top, isMoving } = navigator;
    // Until then the sign-in page or the lock is shown.
    const isOfAccount = app.session.state === 'signedIn' && !!address && redirect(address, app) === address;
    return isOfAccount && top?.kind === 'page' && !isMoving;
  };
  return reaction(
    () => (isSettled() ? hub.current : undefined),
    (current) => {
      if (!current) return;
      // Messages from the cloud have waited for the end of the sign-in.
      void app.prompts.showInTurn(() => app.messages.release());
      current.begin(() => beginAll({ app, hub: current, navigator }));
    },
    { fireImmediately: true },
  );
}

/** Starts the task of each file in `begin/` once the first tiles are drawn. The returned function ends all tasks. */
function beginAll(services: Services): () => void {
  const { app, hub } = services;
  const cleanups: (() => void)[] = [];
  let isOver = false;
  const startTask = async (load: (typeof taskFiles)[string]) => {
    const { default: task } = await load();
    const cleanup = isOver ? undefined : task(services);
    if (cleanup) cleanups.push(cleanup);
  };
  const startTasks = async () => {
    const hasTiles = () => hub.dashboard.board.isLoaded || hub.hasFavourites.get();
    // Rejects after the timeout; the tasks then start without tiles.
    await when(hasTiles, { timeout: tilesTimeout }).catch(() => {});
    await new Promise((resolve) => setTimeout(resolve, drawingTime));
    // An app that starts in the background sends no requests until the user opens it.
    await app.foreground.whenActive();
    if (isOver) return;
    for (const [path, load] of Object.entries(taskFiles))
      startTask(load).catch((error: unknown) => logLine(`${path} didn't begin: ${error}`));
  };
  void startTasks();
  return () => {
    isOver = true;
    for (const cleanup of cleanups.splice(0)) cleanup();
  };
}
