import type { Plugin } from 'vite';
import { requireModules } from './requireModules.ts';

/**
 * Replaces React Aria's detection of locale and text direction, which runs as soon as the library loads. On a slow
 * phone, this first use of `Intl` delays the first paint by 0.2 seconds. The app doesn't need it: it sets its own
 * language, and all its languages run from left to right.
 */
export function fixedLocale(): Plugin {
  const modules: [end: string, code: string][] = [
    ['react-aria/dist/private/i18n/utils.mjs', 'export const isRTL = () => false;'],
    [
      'react-aria/dist/private/i18n/useDefaultLocale.mjs',
      `export const getDefaultLocale = () => ({ locale: document.documentElement.lang, direction: 'ltr' });
       export const useDefaultLocale = getDefaultLocale;`,
    ],
  ];
  return {
    name: 'fixed-locale',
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
