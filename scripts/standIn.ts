import { tmpdir } from 'node:os';
import { createCloud } from '../cloud/createCloud';
import { keepSessions } from '../cloud/keepSessions';
import { serve, type ServeOptions } from '../cloud/serve';
import { printNews } from './standInNews';

export async function startStandIn(options: ServeOptions): Promise<void> {
  const cloud = createCloud();
  const page = `http://localhost:${options.port}`;
  printNews(cloud, () => `${page}/`);
  keepSessions(cloud, `${tmpdir()}/qelvo-sessions-${options.port}.json`);
  try {
    await serve({ cloud, ...options });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    console.error(`Port ${options.port} is taken. Choose another: npm start -- --port 4190`);
    process.exit(1);
  }
  console.log(`\n  QelvoControl   ${page}`);
  console.log('  Sign in with   ann@home.test / warm-house-1\n');
}
