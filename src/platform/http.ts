import { buildSettings } from './buildSettings';
import { parseUrl } from './parseUrl';

export interface HttpRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  body?: string | Blob | FormData;
  signal?: AbortSignal;
  /** "error" refuses to be led to another address. */
  redirect?: 'error';
}

/** Status and headers come first, then the bytes as they arrive. */
export interface HttpResponse {
  status: number;
  headers: Headers;
  body: ReadableStream<Uint8Array>;
}

export type Http = (request: HttpRequest) => Promise<HttpResponse>;

/** A browser names itself. */
function browserRequest({ url, headers, ...others }: HttpRequest): Request {
  const sent = new Headers(headers);
  sent.delete('User-agent');
  // Only answers to GET are ever stored. Elsewhere it would have the browser ask before each call whether it may be made.
  return new Request(url, { ...others, headers: sent, cache: others.method === 'GET' ? 'no-store' : 'default' });
}

function answerOf({ status, headers, body }: Response): HttpResponse {
  return { status, headers, body: body ?? new Blob().stream() };
}

export const browserHttp: Http = async (request) => {
  // To begin a request holds the page for a moment: what a tap or a key has changed shows first.
  if (isInputHandled()) await nextFrame();
  return answerOf(await fetch(browserRequest(request)));
};

const isInputHandled = () => 'event' in globalThis && globalThis.event instanceof UIEvent;

/** Or soon, since a hidden page draws nothing. */
function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, 100);
  });
}

/** For tests: a cloud in the same process, which a lost connection reaches as it reaches a real one. */
export function httpOver(cloud: (request: Request) => Promise<Response>): Http {
  return async (request) => {
    const signal = request.signal ?? new AbortController().signal;
    signal.throwIfAborted();
    const lost = new Promise<never>((_, reject) =>
      signal.addEventListener('abort', () => reject(signal.reason), { once: true }),
    );
    const { body, ...answer } = answerOf(await Promise.race([cloud(browserRequest(request)), lost]));
    return { ...answer, body: body.pipeThrough(new TransformStream(), { signal }) };
  };
}

const namedOrigins = new Set(
  JSON.stringify(buildSettings)
    .split('"')
    .filter((text) => text.startsWith('http:'))
    .flatMap((text) => parseUrl(text)?.origin ?? []),
);

/** HTTPS, or a name of this machine that the build settings name as a server: browsers treat it as secure too. */
export function isSecureAddress(address: string): boolean {
  const url = parseUrl(address);
  if (!url) return false;
  const { protocol, hostname, origin } = url;
  const isThisMachine = hostname === '127.0.0.1' || hostname === 'localhost' || hostname.endsWith('.localhost');
  return protocol === 'https:' || (protocol === 'http:' && isThisMachine && namedOrigins.has(origin));
}
