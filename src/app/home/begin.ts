import { when } from 'mobx';
import { logLine } from '../../core/log/logLine';
import type { Services } from '../../ui/services';

/** Runs once for each sign-in, when the home has settled; what it returns runs at the sign-out. */
export type Begin = (services: Services) => void | (() => void);

const files = import.meta.glob<{ default: Begin }>(['./begin/*.ts', '!**/*.test.ts']);

/** So long the first tiles come before all else. */
const patience = 3000;
/** They are drawn meanwhile. */
const pause = 300;

/** Begins all that waits for a settled home, until the returned function is called. */
export function beginAll(services: Services): () => void {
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
  const hasTiles = () => app.access.cabinet === 'old' || hub.dashboard.board.isLoaded;
  let timer: ReturnType<typeof setTimeout>;
  const beginSoon = () => {
    timer = setTimeout(begin, pause);
  };
  const stopWaiting = when(hasTiles, beginSoon, { timeout: patience, onError: beginSoon });
  return () => {
    isOver = true;
    stopWaiting();
    clearTimeout(timer);
    for (const end of ends.splice(0)) end();
  };
}
