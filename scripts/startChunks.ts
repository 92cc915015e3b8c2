import type { Plugin, Rolldown } from 'vite';
import { accountKey } from '../src/core/settings/accountKey.ts';
import { withContentPolicy } from './contentPolicy.ts';
import { requireModules } from './requireModules.ts';

const roots = {
  start: ['src/main.tsx'],
  signIn: ['src/features/signIn/SignInPage.tsx'],
  home: ['src/app/home/HomePage.tsx', 'src/core/hub.ts'],
  settled: [
    'src/app/home/begin/',
    'src/core/catalog/download.ts',
    'src/core/lists/queriedList.ts',
    'src/controls/migration/MigrationChips.tsx',
    'src/controls/SearchButton.tsx',
    'src/features/board/ActionsMenu.tsx',
    'src/features/board/CloudMark.tsx',
    'src/features/board/UpdateBanner.tsx',
    'src/features/board/ViewMenu.tsx',
  ],
};

const icons = 'src/ui/icons/shapes.ts';

/**
 * By default, the build makes hundreds of small files, and a phone on a slow connection waits for each. So "start"
 * bundles what every page needs, "home" what the first home page needs in addition, and "settled" what loads once that
 * is shown. Libraries are separate: they compile in parallel with the app's own code, and change less often.
 */
export function startChunks(): Plugin {
  const start = new Set<string>();
  const home = new Set<string>();
  const settled = new Set<string>();
  let base = '/';
  return {
    name: 'start-chunks',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              groups: [
                {
                  name: 'libraries',
                  priority: 3,
                  test: (id: string) => start.has(id) && id.includes('/node_modules/'),
                },
                { name: 'start', priority: 2, test: (id: string) => start.has(id) },
                { name: 'home', priority: 1, test: (id: string) => home.has(id) },
                { name: 'settled', priority: 0, test: (id: string) => settled.has(id) },
              ],
            },
          },
        },
      },
    }),
    configResolved(config) {
      base = config.base;
    },
    buildEnd(failure) {
      if (failure) return;
      requireModules(this, [...Object.values(roots).flat(), icons]);
      const modulesFor = (names: string[]) => withImports(this, names);
      const signIn = modulesFor(roots.signIn);
      for (const id of modulesFor(roots.home)) (signIn.has(id) ? start : home).add(id);
      for (const id of modulesFor(roots.start)) start.add(id);
      for (const id of modulesFor(roots.settled)) if (!signIn.has(id)) settled.add(id);
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        // Makes Chromium compile the whole file during the download. For the libraries, that would take too long.
        for (const file of Object.values(bundle)) {
          if (file.type !== 'chunk' || !['start', 'home'].includes(file.name)) continue;
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
          // Shifts the source map by the added line.
          const map = bundle[`${file.fileName}.map`];
          if (map?.type === 'asset') map.source = String(map.source).replace('"mappings":"', '$&;');
        }
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const earlyPaths = earlyFiles(Object.values(bundle)).map((file) => base + file);
        // A script below a style sheet waits until that has loaded.
        const styleSheet = '<link rel="stylesheet"';
        return withContentPolicy(
          html.replace(styleSheet, `<script>${preloadScript(earlyPaths)}</script>\n    ${styleSheet}`),
        );
      },
    },
  };
}

/** The modules with these names, and all their static imports. */
function withImports(build: Rolldown.PluginContext, names: string[]): Set<string> {
  const found = new Set<string>();
  const visit = (id: string) => {
    if (found.has(id)) return;
    found.add(id);
    for (const other of build.getModuleInfo(id)?.importedIds ?? []) visit(other);
  };
  for (const id of build.getModuleIds()) if (names.some((name) => id.includes(`/${name}`))) visit(id);
  return found;
}

/** The files that the home page of a signed-in user needs in addition to the start chunk. */
function earlyFiles(files: (Rolldown.OutputChunk | Rolldown.OutputAsset)[]): string[] {
  const homeFiles = [...roots.home, icons];
  const chunks = files.filter((file) => file.type === 'chunk');
  const homeChunks = chunks.filter(
    ({ name, facadeModuleId }) => name === 'home' || homeFiles.some((end) => facadeModuleId?.endsWith(`/${end}`)),
  );
  const filesMatching = (pattern: RegExp) => files.filter(({ fileName }) => pattern.test(fileName));
  const styles = filesMatching(/\/(start|home)-[^/]*\.css$/);
  const data = filesMatching(/\/(catalog|en-US|ru-RU)-[^/]*\.json$/);
  // Styles come first, since the first paint waits for them.
  return [...styles, ...homeChunks, ...data].map(({ fileName }) => fileName);
}

/** Preloads the files while the start chunk is still loading. Skips the texts of the other language. */
const preloadScript = (files: string[]) => `
      if (localStorage.getItem(${JSON.stringify(accountKey)})) {
        const isEnglish = /^en/.test(localStorage.getItem('locale') ?? navigator.language);
        for (const href of ${JSON.stringify(files)}) {
          if (href.includes(isEnglish ? 'ru-RU' : 'en-US')) continue;
          const link = document.createElement('link');
          link.rel = href.endsWith('.js') ? 'modulepreload' : 'preload';
          link.as = href.endsWith('.js') ? 'script' : href.endsWith('.css') ? 'style' : 'fetch';
          link.crossOrigin = '';
          link.href = href;
          document.head.append(link);
        }
      }
    `;
