import { crc32 } from 'node:zlib';

const uint16s = (...values: number[]) => values.flatMap((value) => [value & 255, (value >> 8) & 255]);
const uint32s = (...values: number[]) => values.flatMap((value) => uint16s(value & 0xffff, value >>> 16));

/** Creates a ZIP archive of text files, without compression. */
export function smallZip(files: Readonly<Record<string, string>>): Uint8Array<ArrayBuffer> {
  const encoder = new TextEncoder();
  const contents: Uint8Array[] = [];
  const directory: Uint8Array[] = [];
  let offset = 0;
  for (const [path, text] of Object.entries(files)) {
    const name = encoder.encode(path);
    const bytes = encoder.encode(text);
    // Version 2.0, no flags, stored, midnight of 1 January 1980
    const fileInfo = [
      ...uint16s(20, 0, 0, 0, 33),
      ...uint32s(crc32(bytes), bytes.length, bytes.length),
      ...uint16s(name.length, 0),
    ];
    const head = new Uint8Array([0x50, 0x4b, 3, 4, ...fileInfo, ...name]);
    directory.push(
      new Uint8Array([
        0x50,
        0x4b,
        1,
        2,
        ...uint16s(20),
        ...fileInfo,
        ...uint16s(0, 0, 0),
        ...uint32s(0, offset),
        ...name,
      ]),
    );
    contents.push(head, bytes);
    offset += head.length + bytes.length;
  }
  const directoryLength = directory.reduce((sum, { length }) => sum + length, 0);
  const end = [
    0x50,
    0x4b,
    5,
    6,
    ...uint16s(0, 0, directory.length, directory.length),
    ...uint32s(directoryLength, offset),
    ...uint16s(0),
  ];
  const parts = [...contents, ...directory, new Uint8Array(end)];
  const archive = new Uint8Array(offset + directoryLength + end.length);
  let position = 0;
  for (const chunk of parts) {
    archive.set(chunk, position);
    position += chunk.length;
  }
  return archive;
}
