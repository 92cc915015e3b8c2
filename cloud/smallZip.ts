import { crc32 } from 'node:zlib';

const uint16s = (...values: number[]) => values.flatMap((value) => [value & 255, (value >> 8) & 255]);
const uint32s = (...values: number[]) => values.flatMap((value) => uint16s(value & 0xffff, value >>> 16));
const signatures = {
  localHeader: [0x50, 0x4b, 3, 4],
  directoryEntry: [0x50, 0x4b, 1, 2],
  end: [0x50, 0x4b, 5, 6],
};
const version = 20;
const [noFlags, stored, midnight, firstOfJanuary1980] = [0, 0, 0, 33];

/** Creates a ZIP archive of text files, without compression. */
export function smallZip(files: Readonly<Record<string, string>>): Uint8Array<ArrayBuffer> {
  const contents: Buffer[] = [];
  const directoryEntries: Buffer[] = [];
  let offset = 0;
  for (const [path, text] of Object.entries(files)) {
    const name = Buffer.from(path);
    const bytes = Buffer.from(text);
    const fileInfo = [
      ...uint16s(version, noFlags, stored, midnight, firstOfJanuary1980),
      ...uint32s(crc32(bytes), bytes.length, bytes.length),
      ...uint16s(name.length, 0),
    ];
    // No comment, the first disk, no attributes
    const directoryInfo = [...uint16s(0, 0, 0), ...uint32s(0, offset)];
    const content = Buffer.from([...signatures.localHeader, ...fileInfo, ...name, ...bytes]);
    contents.push(content);
    directoryEntries.push(
      Buffer.from([...signatures.directoryEntry, ...uint16s(version), ...fileInfo, ...directoryInfo, ...name]),
    );
    offset += content.length;
  }
  const directory = Buffer.concat(directoryEntries);
  const fileCount = directoryEntries.length;
  const end = Buffer.from([
    ...signatures.end,
    ...uint16s(0, 0, fileCount, fileCount),
    ...uint32s(directory.length, offset),
    ...uint16s(0),
  ]);
  return new Uint8Array(Buffer.concat([...contents, directory, end]));
}
