import { buildSettings } from './buildSettings';
import { parseUrl } from './parseUrl';

export interface HttpRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  body?: string | Blob | FormData;
  signal?: AbortSignal;
  /** "error" makes the request fail if the server redirects it. */
  redirect?: 'error';
}

/** A response whose status and headers have arrived; the body streams in. */
export interface HttpResponse {
  status: number;
  headers: Headers;
  body: ReadableStream<Uint8Array>;
}

export type Http = (request: HttpRequest) => Promise<HttpResponse>;

/** Browsers set "User-agent" themselves. */
function browserRequest({ url, headers, ...options }: HttpRequest): Request {
  const sentHeaders = new Headers(headers);
  sentHeaders.delete('User-agent');
  // Browsers cache only responses to GET. With other methods, "no-store" would repeat the preflight before each call.
  return new Request(url, {
    ...options,
    headers: sentHeaders,
    cache: options.method === 'GET' ? 'no-store' : 'default',
    keepalive: isLastChange(options),
  });
}

/**
 * Whether a request may be the last one of a page that is being closed or reloaded: the user's latest change. With
 * "keepalive", it arrives nevertheless. Browsers allow 64 kB of such requests at a time.
 */
const isLastChange = ({ body }: Pick<HttpRequest, 'body'>) =>
  'document' in globalThis && document.hidden && typeof body === 'string' && body.length < 10_000;

function toHttpResponse({ status, headers, body }: Response): HttpResponse {
  return { status, headers, body: body ?? new Blob().stream() };
}

export const browserHttp: Http = async (request) => {
  // Starting a request blocks the page for a moment, so the page first paints what a tap or a key has changed.
  if (isHandlingInput()) await nextFrame();
  return toHttpResponse(await fetch(browserRequest(request)));
};

const isHandlingInput = () => 'event' in globalThis && globalThis.event instanceof UIEvent;

/** Waits at most 100 ms, since a hidden page draws no frame. */
function nextFrame(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, 100);
  });
}

/** For tests: a cloud in the same process. Aborting a request ends it as on a real connection. */
export function httpOver(cloud: (request: Request) => Promise<Response>): Http {
  return async (request) => {
    const signal = request.signal ?? new AbortController().signal;
    signal.throwIfAborted();
    const aborted = new Promise<never>((_, reject) =>
      signal.addEventListener('abort', () => reject(signal.reason), { once: true }),
    );
    const { body, ...head } = toHttpResponse(await Promise.race([cloud(browserRequest(request)), aborted]));
    return { ...head, body: body.pipeThrough(new TransformStream(), { signal }) };
  };
}

const configuredOrigins = new Set(
  JSON.stringify(buildSettings)
    .split('"')
    .filter((text) => text.startsWith('http:'))
    .map((text) => parseUrl(text)?.origin),
);

/** Whether an address has HTTPS, or is a loopback address of the build settings, which browsers trust as well. */
export function isSecureAddress(address: string): boolean {
  const url = parseUrl(address);
  if (!url) return false;
  const { protocol, hostname, origin } = url;
  const isThisMachine = hostname === '127.0.0.1' || hostname === 'localhost' || hostname.endsWith('.localhost');
  return protocol === 'https:' || (protocol === 'http:' && isThisMachine && configuredOrigins.has(origin));
}
