import svgPath from 'svgpath';
import type { Plugin } from 'vite';
import { requireModules } from './requireModules.ts';

const icons = '@mdi/js/mdi.js';

/** Converts the icon library's paths to relative coordinates, which makes them a sixth smaller. */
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
