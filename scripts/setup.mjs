// Installs the packages if they are missing or older than the lock file, so it can import only Node's own modules.
import { execSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
const installedLock = `${root}node_modules/.installed-lock`;

function installPackages() {
  const lock = createHash('sha256')
    .update(readFileSync(`${root}package-lock.json`))
    .digest('hex');
  if (existsSync(installedLock) && readFileSync(installedLock, 'utf8') === lock) return;
  console.log('Installing packages …');
  execSync('npm ci --no-audit --no-fund --loglevel=error', { cwd: root, stdio: 'inherit' });
  writeFileSync(installedLock, lock);
}

/** Loads a TypeScript module of the project, which Node.js 20 can't do by itself. */
export async function load(file) {
  const { runnerImport } = await import('vite');
  const { module } = await runnerImport(`${root}${file}`, { root, configFile: false, logLevel: 'error' });
  forgetMode();
  return module;
}

/** Installs the packages, and generates the texts and the built-in catalog. */
export async function prepare(isStrict = false) {
  installPackages();
  const { prepareAssets } = await load('scripts/prepareAssets.ts');
  await prepareAssets(isStrict);
  forgetMode();
}

/** Clears NODE_ENV, which Vite sets. A build that finds "development" there is large and slow. */
function forgetMode() {
  delete process.env.NODE_ENV;
}
