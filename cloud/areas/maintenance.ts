import type { Cloud } from '../cloud';

/** The file that announces maintenance; usually it doesn't exist. */
export function maintenance(cloud: Cloud) {
  cloud.file('download/!maintenance.json', () => cloud.announcement?.() ?? new Response('Not found', { status: 404 }));
}
