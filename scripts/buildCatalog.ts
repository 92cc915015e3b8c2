// Writes the catalog that the app ships: its sources joined, and checked as the app would check a download.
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
  const { checkedCatalog } = await bundled();
  const checked = checkedCatalog((content) => ({
    ...lastCommit(),
    contentHash: createHash('sha256').update(content).digest('hex'),
  }));
  checkKeysInCode(checked.keys);
  // A single Cyrillic letter, and a browser takes twice as long to read the whole file, and twice the memory.
  const text = checked.text.replace(
    /[^\0-\x7f]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  if (existsSync(target) && readFileSync(target, 'utf8') === text) return;
  // Another run may be reading the file at this moment.
  const draft = `${target}.${process.pid}`;
  writeFileSync(draft, text);
  renameSync(draft, target);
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

/** catalogText('key'), catalogText(isOn ? 'one key' : 'another') and catalogText(`prefix${…}`) */
const call =
  /\b(?:catalogText|hasCatalogText)\(\s*(?:[^'`(),]*\?\s*)?(?:'([^']*)'(?:\s*:\s*'([^']*)')?|`([^`$]+)\$\{)/g;

function checkKeysInCode(keys: ReadonlySet<string>): void {
  const missing: string[] = [];
  const files = readdirSync(`${root}src`, { recursive: true, encoding: 'utf8' });
  for (const file of files.filter((name) => /(?<!\.test)\.tsx?$/.test(name))) {
    for (const [, one, other, prefix] of readFileSync(`${root}src/${file}`, 'utf8').matchAll(call)) {
      for (const key of [one, other]) if (key && !keys.has(key)) missing.push(`${file}: "${key}"`);
      if (prefix && ![...keys].some((key) => key.startsWith(prefix))) missing.push(`${file}: "${prefix}…"`);
    }
  }
  if (missing.length) throw new Error(`Texts are missing in assets/schema/source/texts:\n${missing.join('\n')}`);
}

/** What the catalog was made from. Without git's history the newest source tells its date. */
function lastCommit() {
  const [commit = '', builtAt = newestSource()] = history().trim().split(' ');
  return { channel: 'stable', ref: 'app', commit, builtAt };
}

function history(): string {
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
