import type { Plugin } from 'vite';
import { printNews } from './standInNews.ts';

/** Serves the stand-in cloud on the port of the development server. */
export function standIn(): Plugin {
  return {
    name: 'stand-in-cloud',
    apply: 'serve',
    configureServer(server) {
      if (process.env.VITEST) return;
      const servers = Promise.all([
        server.ssrLoadModule('/cloud/createCloud.ts'),
        server.ssrLoadModule('/cloud/serve.ts'),
      ]).then(([{ createCloud }, { standInServers }]) => {
        const cloud = createCloud();
        printNews(cloud, () => server.resolvedUrls?.local[0] ?? '/');
        return standInServers(cloud);
      });
      server.middlewares.use((request, response, next) => {
        servers.then((answer) => answer(request, response, next), next);
      });
    },
  };
}
