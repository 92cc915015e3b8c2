import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';
import example from '../build.settings.json' with { type: 'json' };
import { neededServers } from '../src/platform/neededServers.ts';

/** Fails the build if its settings lack a server. Otherwise the app would only fail when it starts. */
export function needServers(file: string): Plugin {
  return {
    name: 'need-servers',
    buildStart() {
      const missing = missingServers(JSON.parse(readFileSync(file, 'utf8')));
      if (missing.length) this.error(`${file} has to name ${missing.join(', ')}, as build.settings.json does`);
    },
  };
}

type Given = Partial<Record<string, string | Partial<Record<string, unknown>>>>;

export function missingServers(given: Given): string[] {
  return neededServers.flatMap((name) => {
    const [own, other] = [example[name], given[name]];
    if (typeof own === 'string') return other ? [] : [name];
    return Object.keys(own).flatMap((key) => (typeof other === 'object' && other[key] ? [] : [`${name}.${key}`]));
  });
}
