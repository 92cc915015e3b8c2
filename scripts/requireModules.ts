import path from 'node:path';
import type { Rolldown } from 'vite';

const app = path.resolve(import.meta.dirname, '..');

/** Fails the build when a name fits none of the app's modules: such a name would only make the start slower, unnoticed. */
export function requireModules(build: Rolldown.PluginContext, names: string[]): void {
  // Pages of the tests are built from parts of the app.
  if (build.environment.config.root !== app) return;
  const ids = [...build.getModuleIds()];
  const lost = names.filter((name) => !ids.some((id) => id.includes(`/${name}`)));
  if (lost.length) build.error(`No module is named ${lost.join(', ')}`);
}
