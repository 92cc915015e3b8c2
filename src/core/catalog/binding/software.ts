import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { softwareName } from './facts';

/** What the cloud offers a device. */
export interface SoftwareUpdate {
  version: string;
  description: string;
}

/** Whether newer software is there for a device; undefined while nobody has told. */
export function softwareState(json: JsonMap): SoftwareUpdate | 'actual' | undefined {
  const read = (key: string) => readJsonPath(['versions', 'main', ...key.split('.')], json, 'text');
  const version = read('update.version');
  if (version?.trim()) {
    const isInstalled = isWithin(read('software') ?? '', version);
    return isInstalled ? 'actual' : { version, description: read('update.description')?.trim() ?? '' };
  }
  return readJsonPath(['versions', 'main', 'actual'], json, 'boolean') ? 'actual' : undefined;
}

/** The offered version can say more than the installed one: "1.4.2 (beta)" is 1.4.2. */
function isWithin(installed: string, offered: string): boolean {
  const [own, other] = [wordsOf(installed), wordsOf(offered)];
  return own.length > 0 && other.some((_, start) => own.every((word, at) => word === other[start + at]));
}

const wordsOf = (text: string) =>
  softwareName(text)
    .toLowerCase()
    .split(/[\s()[\],;]+/)
    .filter(Boolean);
