import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { softwareName } from './facts';

export interface SoftwareUpdate {
  version: string;
  description: string;
}

/** The available update, or "actual" if the device is up to date. Undefined if unknown. */
export function softwareState(json: JsonMap): SoftwareUpdate | 'actual' | undefined {
  const read = (key: string) => readJsonPath(['versions', 'main', ...key.split('.')], json, 'text');
  const version = read('update.version');
  if (version?.trim()) {
    const isInstalled = isWithin(read('software') ?? '', version);
    return isInstalled ? 'actual' : { version, description: read('update.description')?.trim() ?? '' };
  }
  return readJsonPath(['versions', 'main', 'actual'], json, 'boolean') ? 'actual' : undefined;
}

/** Whether the offered version contains the installed one: "1.4.2 (beta)" is 1.4.2. */
function isWithin(installed: string, offered: string): boolean {
  const [installedWords, offeredWords] = [wordsOf(installed), wordsOf(offered)];
  return (
    installedWords.length > 0 &&
    offeredWords.some((_, start) => installedWords.every((word, at) => word === offeredWords[start + at]))
  );
}

const wordsOf = (text: string) =>
  softwareName(text)
    .toLowerCase()
    .split(/[\s()[\],;]+/)
    .filter(Boolean);
