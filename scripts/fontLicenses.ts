import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Plugin } from 'vite';

const packages = path.resolve(import.meta.dirname, '../node_modules');

/** Vite lists the licences of the libraries alone: the fonts' ones follow them. */
export function fontLicenses(list: string): Plugin {
  return {
    name: 'font-licenses',
    apply: 'build',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const file = bundle[list];
        if (file?.type !== 'asset') this.error(`No file ${list}`);
        const origins = Object.values(bundle).flatMap((one) => (one.type === 'asset' ? one.originalFileNames : []));
        const fonts = origins.flatMap((origin) => /node_modules\/(.*)\/files\/.*\.woff2$/.exec(origin)?.[1] ?? []);
        for (const font of new Set(fonts))
          file.source += `\n## ${font}\n\n${readFileSync(`${packages}/${font}/LICENSE`, 'utf8')}`;
      },
    },
  };
}
