import type { Plugin } from 'vite';

/** Serves the stand-in cloud beside the page while developing. */
export function standIn(): Plugin {
  return { name: 'stand-in-cloud' };
}
