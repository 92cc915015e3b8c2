import type { neededServers } from './neededServers';
import settings from '#buildSettings';

type Given = typeof settings;
type Servers = (typeof neededServers)[number];
type Parts<T> = { readonly [Key in keyof T]?: T[Key] extends object ? Parts<T[Key]> : T[Key] };

/**
 * What a build is made for: the addresses of the cloud's servers, and whatever else depends on who builds the app. What
 * isn't named there is absent in the app. Those of the stand-in cloud name the page's own port.
 */
export type BuildSettings = Pick<Given, Servers> & Parts<Omit<Given, Servers>>;

const port = (typeof location === 'object' && location.port) || '4180';

export const buildSettings: BuildSettings = JSON.parse(JSON.stringify(settings).replaceAll('{port}', port));
