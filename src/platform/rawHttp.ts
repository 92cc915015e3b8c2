/** The longest response of a controller, in bytes. */
export const maxResponseSize = 0x10000;

/** A TCP connection. `read` gives the next bytes as they arrive, and none at the end. */
export interface ByteSocket {
  send(bytes: Uint8Array): Promise<void>;
  read(): Promise<Uint8Array>;
}

const endOfHead = '\r\n\r\n';

/**
 * Sends one HTTP request over a bare socket: controllers accept the headers only in this order. Returns the response's
 * body, whatever the status; undefined if its length is missing or too great, or if the connection ends early.
 */
export async function postRaw(
  socket: ByteSocket,
  host: string,
  path: string,
  body: Uint8Array,
): Promise<Uint8Array | undefined> {
  const head = [
    `POST ${path} HTTP/1.1`,
    `Host: ${host}`,
    'Content-type: application/octet-stream',
    `Content-length: ${body.length}`,
  ].join('\r\n');
  await socket.send(joined(new TextEncoder().encode(head + endOfHead), body));
  let received = new Uint8Array();
  let length: number | undefined;
  let start = 0;
  for (;;) {
    const bytes = await socket.read();
    if (!bytes.length) return undefined;
    received = joined(received, bytes);
    if (!start) {
      const answered = new TextDecoder('latin1').decode(received);
      const end = answered.indexOf(endOfHead);
      if (end >= 0) {
        start = end + endOfHead.length;
        length = lengthIn(answered.slice(0, end));
        if (length === undefined || length > maxResponseSize) return undefined;
      }
    }
    if (length !== undefined && received.length >= start + length) return received.slice(start, start + length);
    if (received.length > 2 * maxResponseSize) return undefined;
  }
}

function lengthIn(head: string): number | undefined {
  const [, digits] = /^content-length[^:\r\n]*:[ \t]*(\d+)[ \t]*\r?$/im.exec(head) ?? [];
  return digits === undefined ? undefined : Number(digits);
}

function joined(first: Uint8Array, second: Uint8Array): Uint8Array<ArrayBuffer> {
  const all = new Uint8Array(first.length + second.length);
  all.set(first);
  all.set(second, first.length);
  return all;
}
