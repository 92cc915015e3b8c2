import { buildSettings } from '../../platform/buildSettings';
import { parseUrl } from '../../platform/parseUrl';

export type Channel = 'stable' | 'dev';
export const channels: readonly Channel[] = ['stable', 'dev'];

export interface CatalogBuild {
  contentHash: string;
  /** The URL of the document, relative to the pointer file. */
  catalog: string;
  sha256: string;
  size: number;
  minAppVersion?: string;
}

/** The URL of a channel's pointer file, which names its current build. */
export function pointerOf(channel: Channel): string {
  return `${buildSettings.files.replace(/\/$/, '')}/mobile-schema/${channel}/v1/latest.json`;
}

export function channelOf(pointer: string | undefined): Channel | 'custom' {
  return channels.find((channel) => pointerOf(channel) === pointer) ?? 'custom';
}

export function pointerForServer(address: string): string {
  const { production, develop, test } = buildSettings.newCabinet;
  const host = hostOf(address);
  // If all three are the same server, it counts as production.
  if (!host || host === hostOf(production)) return pointerOf('stable');
  return pointerOf([develop, test].map(hostOf).includes(host) ? 'dev' : 'stable');
}

const hostOf = (address: string) => parseUrl(address)?.hostname;

/** A build in the history of a channel. */
export interface PublishedBuild extends CatalogBuild {
  pointer: string;
  label: string;
  builtAt?: Date;
}

export const revisionLabel = (channel: string, ref: string, commit: string) =>
  `${channel}/${ref}@${commit.slice(0, 8)}`;

/** Whether the app is new enough. True if its own version or the minimum is unknown. */
export function suitsApp(minVersion: string | undefined, appVersion: string | undefined): boolean {
  return !minVersion || !appVersion || compareVersions(appVersion, minVersion) >= 0;
}

export function compareVersions(one: string, other: string): number {
  const numbers = (version: string) => (/^\d+(\.\d+)*/.exec(version)?.[0] ?? '').split('.').map(Number);
  const [first, second] = [numbers(one), numbers(other)];
  for (let index = 0; index < Math.max(first.length, second.length); index++) {
    const difference = (first[index] ?? 0) - (second[index] ?? 0);
    if (difference) return Math.sign(difference);
  }
  return 0;
}
