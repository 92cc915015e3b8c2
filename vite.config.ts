import react from '@vitejs/plugin-react';
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';
import packageFile from './package.json' with { type: 'json' };
import { fixedLocale } from './scripts/fixedLocale.ts';
import { needServers } from './scripts/needServers.ts';
import { otherLicenses } from './scripts/otherLicenses.ts';
import { shortIcons } from './scripts/shortIcons.ts';
import { standIn } from './scripts/standInPlugin.ts';
import { startChunks } from './scripts/startChunks.ts';

const root = import.meta.dirname;
const settings = resolve(process.env.BUILD_SETTINGS || `${root}/build.settings.json`);
const licenses = 'licenses.txt';
process.env.VITE_APP_VERSION ??= packageFile.version;
process.env.VITE_FILES = JSON.parse(readFileSync(settings, 'utf8')).files;

export default defineConfig({
  root,
  base: '/',
  resolve: {
    alias: { '#buildSettings': settings },
  },
  plugins: [
    needServers(settings),
    react(),
    fixedLocale(),
    shortIcons(),
    standIn(),
    startChunks(),
    otherLicenses(licenses),
  ],
  server: { port: 4180, allowedHosts: ['.localhost'] },
  build: {
    outDir: process.env.OUT_DIR || 'dist',
    emptyOutDir: true,
    license: { fileName: licenses },
    target: ['safari16.4', 'chrome111'],
    assetsInlineLimit: 1024,
    reportCompressedSize: false,
  },
  test: {
    silent: 'passed-only',
    // Generous timeouts for busy machines. They don't slow down tests that pass.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000 } },
    projects: [
      {
        extends: true,
        test: { name: 'unit', include: ['{src,assets,cloud,scripts,lint}/**/*.test.ts'], environment: 'node' },
      },
      {
        extends: true,
        test: { name: 'views', include: ['src/**/*.test.tsx'], environment: 'happy-dom' },
      },
      {
        extends: true,
        test: { name: 'bench', include: ['{src,cloud}/**/*.bench.ts'], environment: 'node', fileParallelism: false },
      },
      {
        extends: true,
        test: {
          name: 'e2e',
          env: { NODE_ENV: 'production' },
          include: ['tests/**/*.test.ts'],
          environment: 'node',
        },
      },
    ],
  },
});
