// Finds Chromium through the variable CHROMIUM or on PATH. On Debian with root rights, as in CI, installs it.
import { execSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import path from 'node:path';

function findOnPath() {
  for (const folder of (process.env.PATH ?? '').split(path.delimiter)) {
    for (const name of ['chromium', 'chromium-browser', 'google-chrome']) {
      const file = path.join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {
        // Not here; try the next one.
      }
    }
  }
  return undefined;
}

export function findChromium() {
  const found = process.env.CHROMIUM || findOnPath();
  if (found) return found;
  if (existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.log('Installing Chromium …');
    execSync('apt-get update -qq && apt-get install -y -qq --no-install-recommends chromium', {
      stdio: ['ignore', 'ignore', 'inherit'],
    });
    return findOnPath();
  }
  console.error('The browser tests need Chromium: install it, or name its program in the variable CHROMIUM.');
  process.exit(1);
}
