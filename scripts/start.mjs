// Serves the app and the stand-in cloud on one port: npm start [-- --port 4180 --host 0.0.0.0]
import { parseArgs } from 'node:util';
import { load, prepare, root } from './setup.mjs';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: process.env.PORT ?? '4180' },
    host: { type: 'string' },
  },
});

await prepare();
const { build } = await import('vite');
await build({ root, logLevel: 'error' });
const { startStandIn } = await load('scripts/standIn.ts');
await startStandIn({ folder: `${root}dist`, port: Number(values.port), host: values.host });
