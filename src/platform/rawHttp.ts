/** No answer of a controller is longer. */
export const longestAnswer = 0x10000;

/** A connection that gives its bytes as they come, and none once nothing more comes. */
export interface ByteSocket {
  send(bytes: Uint8Array): Promise<void>;
  read(): Promise<Uint8Array>;
}

const endOfHead = '\r\n\r\n';

/**
 * One request and its answer, written and read by hand: controllers take the headers in this order only, and whatever
 * status they answer, the body counts. Undefined when it has no usable length, is too long or stops short.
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
        if (length === undefined || length > longestAnswer) return undefined;
      }
    }
    if (length !== undefined && received.length >= start + length) return received.slice(start, start + length);
    if (received.length > 2 * longestAnswer) return undefined;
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
