import { logLine } from '../../core/log/logLine';
import type { Services } from '../../ui/services';

/** Runs once for each sign-in, when the home has settled; what it returns runs at the sign-out. */
export type Begin = (services: Services) => void | (() => void);

const files = import.meta.glob<{ default: Begin }>(['./begin/*.ts', '!**/*.test.ts']);

/** Begins all that waits for a settled home, until the returned function is called. */
export function beginAll(services: Services): () => void {
  const ends: (() => void)[] = [];
  let isOver = false;
  for (const [path, load] of Object.entries(files))
    load()
      .then(({ default: begin }) => {
        const end = isOver ? undefined : begin(services);
        if (end) ends.push(end);
      })
      .catch((error: unknown) => logLine(`${path} didn't begin: ${error}`));
  return () => {
    isOver = true;
    for (const end of ends.splice(0)) end();
  };
}
