// Builds the catalog that the app ships: joins its sources, and validates them as the app validates a download.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { compileFunction } from 'node:vm';
import { build, type Rolldown } from 'vite';
import type * as CheckedCatalog from '../assets/schema/checkedCatalog';

const root = fileURLToPath(new URL('..', import.meta.url));
const target = `${root}assets/schema/catalog.json`;

export async function buildCatalog(): Promise<void> {
  const { checkedCatalog } = await bundleSources();
  const checked = checkedCatalog((content) => ({
    ...currentRevision(),
    contentHash: createHash('sha256').update(content).digest('hex'),
  }));
  checkKeysInCode(checked.keys);
  // Escapes non-ASCII letters: a single one doubles the time and memory that a browser needs to read the file.
  const text = checked.text.replace(
    /[^\0-\x7f]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  if (existsSync(target) && readFileSync(target, 'utf8') === text) return;
  // Replaces the file in one step, since another run may be reading it.
  const draft = `${target}.${process.pid}`;
  writeFileSync(draft, text);
  renameSync(draft, target);
}

/** Bundles the sources, since a hundred small files take several times longer to load one by one. */
async function bundleSources(): Promise<typeof CheckedCatalog> {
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

/** Matches catalogText('key'), catalogText(isOn ? 'one key' : 'another') and catalogText(`prefix${…}`). */
const catalogTextCall =
  /\b(?:catalogText|hasCatalogText)\(\s*(?:[^'`(),]*\?\s*)?(?:'([^']*)'(?:\s*:\s*'([^']*)')?|`([^`$]+)\$\{)/g;

function checkKeysInCode(keys: ReadonlySet<string>): void {
  const missing: string[] = [];
  const files = readdirSync(`${root}src`, { recursive: true, encoding: 'utf8' });
  for (const file of files.filter((name) => /(?<!\.test)\.tsx?$/.test(name))) {
    for (const [, one, other, prefix] of readFileSync(`${root}src/${file}`, 'utf8').matchAll(catalogTextCall)) {
      for (const key of [one, other]) if (key && !keys.has(key)) missing.push(`${file}: "${key}"`);
      if (prefix && ![...keys].some((key) => key.startsWith(prefix))) missing.push(`${file}: "${prefix}…"`);
    }
  }
  if (missing.length) throw new Error(`Texts are missing in assets/schema/source/texts:\n${missing.join('\n')}`);
}

/** The revision of the catalog. Without git history, it is dated by the newest source file. */
function currentRevision() {
  const [commit = '', builtAt = newestSource()] = lastCommitLine().trim().split(' ');
  return { channel: 'stable', ref: 'app', commit, builtAt };
}

function lastCommitLine(): string {
  try {
    const options = { cwd: root, encoding: 'utf8', stdio: 'pipe' } as const;
    return execFileSync('git', ['log', '-1', '--format=%H %cI'], options);
  } catch {
    return '';
  }
}

function newestSource(): string {
  const folder = `${root}assets/schema/source`;
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  return new Date(Math.max(...files.map((file) => statSync(`${folder}/${file}`).mtimeMs))).toISOString();
}
