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

type PartialSettings = Partial<Record<string, string | Partial<Record<string, unknown>>>>;

export function missingServers(settings: PartialSettings): string[] {
  return neededServers.flatMap((name) => {
    const [expected, actual] = [example[name], settings[name]];
    if (typeof expected === 'string') return actual ? [] : [name];
    return Object.keys(expected).flatMap((key) =>
      typeof actual === 'object' && actual[key] ? [] : [`${name}.${key}`],
    );
  });
}
