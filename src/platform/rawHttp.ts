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
  await socket.send(concatBytes(new TextEncoder().encode(head + endOfHead), body));
  return readBody(socket);
}

async function readBody(socket: ByteSocket): Promise<Uint8Array | undefined> {
  let received = new Uint8Array();
  while (received.length <= 2 * maxResponseSize) {
    const bytes = await socket.read();
    if (!bytes.length) return undefined;
    received = concatBytes(received, bytes);
    const receivedText = new TextDecoder('latin1').decode(received);
    const headLength = receivedText.indexOf(endOfHead);
    if (headLength < 0) continue;
    const bodyLength = readContentLength(receivedText.slice(0, headLength));
    if (bodyLength === undefined || bodyLength > maxResponseSize) return undefined;
    const bodyStart = headLength + endOfHead.length;
    if (received.length >= bodyStart + bodyLength) return received.slice(bodyStart, bodyStart + bodyLength);
  }
  return undefined;
}

function readContentLength(head: string): number | undefined {
  const [, digits] = /^content-length[^:\r\n]*:[ \t]*(\d+)[ \t]*\r?$/im.exec(head) ?? [];
  return digits === undefined ? undefined : Number(digits);
}

function concatBytes(first: Uint8Array, second: Uint8Array): Uint8Array<ArrayBuffer> {
  const all = new Uint8Array(first.length + second.length);
  all.set(first);
  all.set(second, first.length);
  return all;
}
