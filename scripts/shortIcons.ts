import svgPath from 'svgpath';
import type { Plugin } from 'vite';
import { requireModules } from './requireModules.ts';

const icons = '@mdi/js/mdi.js';

/** Writes each point of the library's icons as its way from the last one, which leaves a sixth less to be loaded. */
export function shortIcons(): Plugin {
  return {
    name: 'short-icons',
    apply: 'build',
    transform: {
      filter: { id: new RegExp(`/${icons}$`) },
      handler: (code) => ({
        code: code.replace(/(?<=")M[^"]+/g, (shape) => svgPath(shape).rel().round(3).toString()),
        map: null,
      }),
    },
    buildEnd(failure) {
      if (!failure) requireModules(this, [icons]);
    },
  };
}
