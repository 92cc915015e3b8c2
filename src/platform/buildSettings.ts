import settings from '#buildSettings';

/** What a build is made for: the addresses of the cloud's servers. Those of the stand-in cloud name the page's own port. */
export type BuildSettings = typeof settings;

const port = (typeof location === 'object' && location.port) || '4180';

export const buildSettings: BuildSettings = JSON.parse(JSON.stringify(settings).replaceAll('{port}', port));
