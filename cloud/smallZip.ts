import { crc32 } from 'node:zlib';

const words = (...values: number[]) => values.flatMap((value) => [value & 255, (value >> 8) & 255]);
const longs = (...values: number[]) => values.flatMap((value) => words(value & 0xffff, value >>> 16));

/** Creates a ZIP archive of text files, without compression. */
export function smallZip(files: Readonly<Record<string, string>>): Uint8Array<ArrayBuffer> {
  const encoder = new TextEncoder();
  const chunks: Uint8Array[] = [];
  const list: Uint8Array[] = [];
  let place = 0;
  for (const [path, text] of Object.entries(files)) {
    const name = encoder.encode(path);
    const bytes = encoder.encode(text);
    // Version 2.0, no flags, stored, midnight of 1 January 1980
    const about = [
      ...words(20, 0, 0, 0, 33),
      ...longs(crc32(bytes), bytes.length, bytes.length),
      ...words(name.length, 0),
    ];
    const head = new Uint8Array([0x50, 0x4b, 3, 4, ...about, ...name]);
    list.push(
      new Uint8Array([0x50, 0x4b, 1, 2, ...words(20), ...about, ...words(0, 0, 0), ...longs(0, place), ...name]),
    );
    chunks.push(head, bytes);
    place += head.length + bytes.length;
  }
  const listLength = list.reduce((sum, { length }) => sum + length, 0);
  const end = [0x50, 0x4b, 5, 6, ...words(0, 0, list.length, list.length), ...longs(listLength, place), ...words(0)];
  const all = [...chunks, ...list, new Uint8Array(end)];
  const joined = new Uint8Array(place + listLength + end.length);
  let at = 0;
  for (const chunk of all) {
    joined.set(chunk, at);
    at += chunk.length;
  }
  return joined;
}
