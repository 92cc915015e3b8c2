import type { neededServers } from './neededServers';
import settings from '#buildSettings';

type AllSettings = typeof settings;
type NeededServer = (typeof neededServers)[number];
type DeepPartial<T> = { readonly [Key in keyof T]?: T[Key] extends object ? DeepPartial<T[Key]> : T[Key] };

/**
 * The settings that depend on who builds the app, above all the addresses of the cloud's servers. A feature without its
 * settings is absent in the app. In the stand-in cloud's addresses, "{port}" becomes the page's own port.
 */
export type BuildSettings = Pick<AllSettings, NeededServer> & DeepPartial<Omit<AllSettings, NeededServer>>;

const pagePort = (typeof location === 'object' && location.port) || '4180';

export const buildSettings: BuildSettings = JSON.parse(JSON.stringify(settings).replaceAll('{port}', pagePort));
