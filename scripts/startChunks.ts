import type { Plugin, Rolldown } from 'vite';

const roots = {
  start: ['src/main.tsx'],
  signIn: ['src/features/signIn/SignInPage.tsx'],
  home: ['src/app/home/HomePage.tsx', 'src/core/hub.ts'],
};

/**
 * Left alone, the build cuts the app into hundreds of small files, and a phone on a slow line waits for each. So what
 * every page needs is one file, and what the first home page needs besides is another.
 */
export function startChunks(): Plugin {
  const start = new Set<string>();
  const home = new Set<string>();
  return {
    name: 'start-chunks',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              groups: [
                { name: 'start', priority: 2, test: (id: string) => start.has(id) },
                { name: 'home', priority: 1, test: (id: string) => home.has(id) },
              ],
            },
          },
        },
      },
    }),
    buildEnd() {
      const needed = (names: string[]) => reach(this, names);
      const signIn = needed(roots.signIn);
      for (const id of needed(roots.home)) (signIn.has(id) ? start : home).add(id);
      for (const id of needed(roots.start)) start.add(id);
    },
  };
}

/** The modules themselves, and all that they import at once. */
function reach(build: Rolldown.PluginContext, names: string[]): Set<string> {
  const found = new Set<string>();
  const visit = (id: string) => {
    if (found.has(id)) return;
    found.add(id);
    for (const other of build.getModuleInfo(id)?.importedIds ?? []) visit(other);
  };
  for (const id of build.getModuleIds()) if (names.some((name) => id.includes(`/${name}`))) visit(id);
  return found;
}
