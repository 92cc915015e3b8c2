import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { Readable } from 'node:stream';
import { brotliCompressSync, constants, gzipSync } from 'node:zlib';
import { parseUrl } from '../src/platform/parseUrl';
import type { Cloud } from './cloud';
import { control } from './control';
import { serverOf } from './hosts';
import { Unreachable } from './troubles';
import widget from './widget.html?raw';

type Next = () => void;

const contentTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};
const compressible = /^(text|image\/svg|application\/(json|wasm|manifest))/;

const allowedHeaders = ['authorization', 'content-type', 'language', 'last-event-id', 'subscription-hash'];

export interface ServeOptions {
  folder: string;
  port: number;
  /** The host name to listen on; by default only this machine can connect. */
  host?: string;
}

/** Serves the page on localhost and the cloud under other names. Fails with EADDRINUSE if the port is taken. */
export function serve({ cloud, folder, port, host = 'localhost' }: ServeOptions & { cloud: Cloud }): Promise<Server> {
  const cloudServers = standInServers(cloud);
  const page = pageFrom(folder);
  const server = createServer((request, response) => cloudServers(request, response, () => page(request, response)));
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, () => resolve(server));
  });
}

/** Answers requests to the cloud's host names, to `/control` and to `/widget`; passes all others to `next`. */
export function standInServers(cloud: Cloud) {
  return (request: IncomingMessage, response: ServerResponse, next: Next) => {
    handle(cloud, request, response, next).catch((error: unknown) => {
      if (!(error instanceof Unreachable) && !response.destroyed) console.error(error);
      response.destroy();
    });
  };
}

async function handle(cloud: Cloud, request: IncomingMessage, response: ServerResponse, next: Next) {
  const host = request.headers.host ?? '';
  if (serverOf(host.split(':')[0]!)) await callCloud(cloud, host, request, response);
  // The phone's home screen, with the app's widget
  else if (request.url === '/widget') response.setHeader('content-type', contentTypes['.html']!).end(widget);
  else if (request.url === '/control' && request.method === 'POST') {
    const answer = control(cloud, JSON.parse((await bodyOf(request)).toString()));
    response.setHeader('content-type', 'application/json').end(JSON.stringify(answer ?? null));
  } else next();
}

/** Answers a request to one of the cloud's host names, which pages of any origin may send. */
async function callCloud(cloud: Cloud, host: string, request: IncomingMessage, response: ServerResponse) {
  response.setHeader('access-control-allow-origin', '*');
  response.setHeader('access-control-expose-headers', 'x-request-id, content-disposition');
  if (request.method === 'OPTIONS') {
    response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE');
    response.setHeader('access-control-allow-headers', allowedHeaders.join(', '));
    response.setHeader('access-control-max-age', '600');
    return void response.writeHead(204).end();
  }
  // The app's check whether a server is reachable must not wait for delayed answers.
  if (request.method === 'HEAD' && request.url === '/') return void response.writeHead(204).end();
  const disconnection = new AbortController();
  response.on('close', () => disconnection.abort());
  const answer = await cloud.fetch(await toRequest(request, host, disconnection.signal));
  response.writeHead(answer.status, Object.fromEntries(answer.headers));
  if (!answer.body) return void response.end();
  response.flushHeaders();
  Readable.fromWeb(answer.body as Parameters<typeof Readable.fromWeb>[0])
    .on('error', () => response.destroy())
    .pipe(response);
}

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

async function toRequest(request: IncomingMessage, host: string, signal: AbortSignal): Promise<Request> {
  const body = await bodyOf(request);
  const headers = new Headers();
  for (const [name, value] of Object.entries(request.headers)) headers.set(name, String(value));
  const { method } = request;
  return new Request(`http://${host}${request.url}`, {
    method,
    headers,
    signal,
    body: body.length && method !== 'GET' ? new Uint8Array(body) : null,
  });
}

/** Serves the files of a build. Those with a hash in their name may be cached for ever. */
function pageFrom(folder: string) {
  const compressedFiles = new Map<string, { changedAt: number; bytes: Buffer }>();
  return (request: IncomingMessage, response: ServerResponse) => {
    const path = normalize(parseUrl(request.url ?? '/', 'http://page')?.pathname ?? '/');
    const requestedFile = join(folder, path);
    const isFile = existsSync(requestedFile) && statSync(requestedFile).isFile();
    if (!isFile && extname(path)) return void response.writeHead(404).end();
    const file = isFile ? requestedFile : join(folder, 'index.html');
    if (!existsSync(file)) return void response.writeHead(404).end('The page is not built yet');

    const type = contentTypes[extname(file)] ?? 'application/octet-stream';
    response.setHeader('content-type', type);
    response.setHeader(
      'cache-control',
      /-[\w-]{8}\.\w+$/.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    const accepted = String(request.headers['accept-encoding']);
    const encoding = ['br', 'gzip'].find((name) => accepted.includes(name));
    if (!encoding || !compressible.test(type)) return void createReadStream(file).pipe(response);

    const changedAt = statSync(file).mtimeMs;
    let entry = compressedFiles.get(encoding + file);
    if (entry?.changedAt !== changedAt) {
      const bytes = readFileSync(file);
      const quality = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };
      entry = { changedAt, bytes: encoding === 'br' ? brotliCompressSync(bytes, quality) : gzipSync(bytes) };
      compressedFiles.set(encoding + file, entry);
    }
    response.writeHead(200, { 'content-encoding': encoding, vary: 'accept-encoding' }).end(entry.bytes);
  };
}
