// Runs all checks: types, lint rules, texts, unit tests, and end-to-end tests in Chromium against the built app.
import { spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { findChromium } from './chromium.mjs';
import { prepare, root } from './setup.mjs';

const { isTTY } = process.stdout;
/** Prints the progress. In a terminal, the next text replaces it. */
const showProgress = (text) => process.stdout.write(isTTY ? `\r\x1b[K${text}` : text && `${text}\n`);

/**
 * Runs a command. Prints its output only if it fails.
 * @param fileCount the number of test files, to show the progress
 */
const run = (name, command, args, { env = {}, fileCount = 0 } = {}) =>
  new Promise((resolve) => {
    const began = Date.now();
    const child = spawn(command, args, { cwd: root, env: { ...process.env, ...env } });
    let output = '';
    if (fileCount) showProgress(`${name}: ${fileCount} files`);
    child.stdout.on('data', (data) => {
      output += data;
      const done = output.match(/\.test\.tsx? .*\d tests?\b/g)?.length;
      if (isTTY && fileCount && done) showProgress(`${name}: ${done} of ${fileCount} files`);
    });
    child.stderr.on('data', (data) => (output += data));
    child.on('close', (code) => {
      const seconds = ((Date.now() - began) / 1000).toFixed(1);
      showProgress('');
      console.log(code === 0 ? `✓ ${name} (${seconds} s)` : `✗ ${name} (${seconds} s)\n${output}`);
      resolve(code === 0);
    });
  });

const testCounts = { passed: 0, failed: 0 };

/** Runs the tests of these folders, and adds their results to `testCounts`. */
async function runTests(name, folders, vitestArgs, env) {
  const report = `${outputFolder}/${name.replaceAll(' ', '-')}.json`;
  const reportArgs = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const files = folders.flatMap((folder) => readdirSync(root + folder, { recursive: true }));
  const fileCount = files.filter((file) => /\.test\.tsx?$/.test(file)).length;
  const isGood = await run(name, 'npx', ['vitest', 'run', ...reportArgs, ...vitestArgs], { env, fileCount });

  const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, 'utf8'));
  // A file that fails before its first test counts as a failed test.
  const brokenFiles = testResults.filter((file) => file.status === 'failed' && !file.assertionResults.length);
  testCounts.passed += numPassedTests;
  testCounts.failed += numFailedTests + brokenFiles.length;
  return isGood;
}

await prepare(true);
const chromium = findChromium();
mkdirSync(`${root}.output`, { recursive: true });
const outputFolder = mkdtempSync(`${root}.output/test-`);
const app = `${outputFolder}/app`;
const build = run('build', 'npx', ['vite', 'build', '--manifest', '--bypass-lock', '--logLevel', 'warn'], {
  env: { OUT_DIR: app },
});
const results = await Promise.all([
  build,
  run('types', 'npx', ['tsc']),
  run('rules', 'npx', ['oxlint', '--deny-warnings']),
  run('format', 'npx', ['oxfmt', '--check']),
  run('types of older phones', 'npx', ['tsc', '--project', 'tsconfig.phone.json']),
]);
const unitFolders = ['src', 'assets', 'cloud', 'scripts', 'lint'];
results.push(await runTests('unit tests', unitFolders, ['--project', 'unit', '--project', 'views']));
if (await build) {
  results.push(await run('budget', process.execPath, ['scripts/budget.mjs', app]));
  const env = { APP_FOLDER: app, CHROMIUM: chromium };
  results.push(await runTests('end-to-end tests', ['tests'], ['--project', 'e2e', '--maxWorkers=4'], env));
}
rmSync(outputFolder, { recursive: true });
console.log(`\n${testCounts.passed} passed, ${testCounts.failed} failed`);
process.exit(results.every(Boolean) ? 0 : 1);
