import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Plugin } from 'vite';
import packageFile from '../package.json' with { type: 'json' };

const packages = path.resolve(import.meta.dirname, '../node_modules');

/** Adds licences that Vite leaves out: those of fonts, and of packages that only the native shells contain. */
export function otherLicenses(list: string): Plugin {
  return {
    name: 'other-licenses',
    apply: 'build',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const file = bundle[list];
        if (file?.type !== 'asset') this.error(`No file ${list}`);
        const listedNotices = String(file.source);
        for (const name of Object.keys(packageFile.dependencies)) {
          if (listedNotices.includes(`\n## ${name} - `)) continue;
          const { version, license } = JSON.parse(readFileSync(`${packages}/${name}/package.json`, 'utf8'));
          const notice = `${packages}/${name}/LICENSE`;
          file.source += `\n## ${name} - ${version} (${license})\n`;
          if (existsSync(notice)) file.source += `\n${readFileSync(notice, 'utf8')}`;
        }
      },
    },
  };
}
