import path from 'node:path';
import type { Rolldown } from 'vite';

const app = path.resolve(import.meta.dirname, '..');

/**
 * Fails the build if a name matches none of the app's modules. An outdated name would only slow down the start,
 * unnoticed.
 */
export function requireModules(build: Rolldown.PluginContext, names: string[]): void {
  // Test pages are built from only some of the app's modules.
  if (build.environment.config.root !== app) return;
  const ids = [...build.getModuleIds()];
  const missingNames = names.filter((name) => !ids.some((id) => id.includes(`/${name}`)));
  if (missingNames.length) build.error(`No module is named ${missingNames.join(', ')}`);
}
