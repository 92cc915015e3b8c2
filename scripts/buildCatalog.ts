// Writes the catalog that the app ships: its sources joined, and checked as the app would check a download.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { compileFunction } from 'node:vm';
import { build, type Rolldown } from 'vite';
import type * as CheckedCatalog from '../assets/schema/checkedCatalog';

const root = new URL('..', import.meta.url).pathname;
const target = `${root}assets/schema/catalog.json`;

export async function buildCatalog(): Promise<void> {
  const { checkedCatalog } = await bundled();
  const text = checkedCatalog((content) => ({
    ...lastCommit(),
    contentHash: createHash('sha256').update(content).digest('hex'),
  }));
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
}

/** The sources are a hundred small files. Bundled first, they run several times faster than one by one. */
async function bundled(): Promise<typeof CheckedCatalog> {
  const result = await build({
    root,
    configFile: false,
    logLevel: 'error',
    ssr: { noExternal: true },
    build: {
      ssr: 'assets/schema/checkedCatalog.ts',
      write: false,
      minify: false,
      rolldownOptions: { output: { format: 'cjs' } },
    },
  });
  const { code } = (result as Rolldown.RolldownOutput).output[0];
  const exports = {} as typeof CheckedCatalog;
  compileFunction(code, ['exports'])(exports);
  return exports;
}

function lastCommit() {
  const answer = execFileSync('git', ['log', '-1', '--format=%H %cI'], { cwd: root, encoding: 'utf8' });
  const [commit = '', builtAt = ''] = answer.trim().split(' ');
  return { channel: 'stable', ref: 'app', commit, builtAt };
}
