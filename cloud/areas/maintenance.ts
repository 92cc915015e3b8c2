import type { Cloud } from '../cloud';

/** The file that announces a maintenance; as a rule there is none. */
export function maintenance(cloud: Cloud) {
  cloud.file('download/!maintenance.json', () => cloud.announcement?.() ?? new Response('Not found', { status: 404 }));
}
