import type { Plugin } from 'vite';
import { requireModules } from './requireModules.ts';

/**
 * The kit's library asks the browser for its language and direction as soon as it is loaded. On a slow phone that first
 * use of `Intl` costs a fifth of a second, before anything is on screen, and for nothing: the app names its language
 * itself, and all of its languages run from left to right.
 */
export function oneWayTexts(): Plugin {
  const modules: [end: string, code: string][] = [
    ['react-aria/dist/private/i18n/utils.mjs', 'export const isRTL = () => false;'],
    [
      'react-aria/dist/private/i18n/useDefaultLocale.mjs',
      `export const getDefaultLocale = () => ({ locale: document.documentElement.lang, direction: 'ltr' });
       export const useDefaultLocale = getDefaultLocale;`,
    ],
  ];
  return {
    name: 'one-way-texts',
    apply: 'build',
    enforce: 'pre',
    load: (id) => modules.find(([end]) => id.endsWith(end))?.[1],
    buildEnd(failure) {
      if (!failure)
        requireModules(
          this,
          modules.map(([end]) => end),
        );
    },
  };
}
