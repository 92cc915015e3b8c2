import { reaction, when } from 'mobx';
import type { App } from '../../core/app';
import { logLine } from '../../core/log/logLine';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { Services } from '../../ui/services';
import type { AccountHub } from '../accountHub';
import { redirect } from '../routes';

/** Runs once for each sign-in, when its first page has settled; what it returns runs at the sign-out. */
export type Begin = (services: Services) => void | (() => void);

const files = import.meta.glob<{ default: Begin }>(['./begin/*.ts', '!**/*.test.ts']);

/** So long the first tiles come before all else. */
const patience = 3000;
/** They are drawn meanwhile. */
const pause = 300;

/** Begins all of them with the first page of each sign-in, whichever the address opens. Returns the end of it. */
export function beginWithFirstPage(app: App, hub: Pick<AccountHub, 'current'>, navigator: AppNavigator): () => void {
  const isStanding = () => {
    const { address, top, isMoving } = navigator;
    // Before, the sign-in or the lock stands there.
    const isOfAccount = app.session.state === 'signedIn' && !!address && redirect(address, app) === address;
    return isOfAccount && top?.kind === 'page' && !isMoving;
  };
  return reaction(
    () => (isStanding() ? hub.current : undefined),
    (current) => {
      if (!current) return;
      // What the cloud wanted to say during the sign-in has waited for it.
      void app.prompts.inTurn(() => app.messages.release());
      current.begin(() => beginAll({ app, hub: current, navigator }));
    },
    { fireImmediately: true },
  );
}

/** Begins all that waits for a settled page, until the returned function is called. */
function beginAll(services: Services): () => void {
  const ends: (() => void)[] = [];
  let isOver = false;
  const beginOne = async (load: (typeof files)[string]) => {
    const { default: begin } = await load();
    const end = isOver ? undefined : begin(services);
    if (end) ends.push(end);
  };
  const begin = () => {
    for (const [path, load] of Object.entries(files))
      beginOne(load).catch((error: unknown) => logLine(`${path} didn't begin: ${error}`));
  };
  const { app, hub } = services;
  const hasTiles = () => hub.dashboard.board.isLoaded || hub.hasFavourites.get();
  let timer: ReturnType<typeof setTimeout>;
  const beginSoon = () => {
    // An app that is started aside asks for nothing until somebody looks.
    timer = setTimeout(() => void app.foreground.whenActive().then(begin), pause);
  };
  const stopWaiting = when(hasTiles, beginSoon, { timeout: patience, onError: beginSoon });
  return () => {
    isOver = true;
    stopWaiting();
    clearTimeout(timer);
    for (const end of ends.splice(0)) end();
  };
}
