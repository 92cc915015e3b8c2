// The frames that the app and a controller exchange over the controller's own Wi-Fi: a head, registers, and a checksum.
import { accessPoint as settings } from '../build.settings.json';

export interface Register {
  id: number;
  type: number;
  data: Uint8Array;
}

export const registerIds = {
  marker: 0x3508,
  serial: 0x3524,
  firmware: 0x3501,
  ssid: 0xf800,
  password: 0xf802,
  end: 0x7fff,
};
export const registerTypes = { uint24: 0x02, uint32: 0x03, text: 0x20 };
const magic = new TextEncoder().encode(settings.magic);
const headerLength = magic.length + 5;

/** The CRC-16 checksum of MODBUS. */
export function checksumOf(bytes: Uint8Array): number {
  let sum = 0xffff;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit++) sum = sum & 1 ? (sum >> 1) ^ 0xa001 : sum >> 1;
  }
  return sum;
}

const uint16 = (value: number) => [value >> 8, value & 0xff];

export function writeFrame(registers: Register[]): Uint8Array<ArrayBuffer> {
  const count = uint16(registers.length);
  const bytesOf = ({ id, type, data }: Register) => [...uint16(id), ...uint16(data.length), type, ...data];
  const endRegister = { id: registerIds.end, type: registerTypes.uint32, data: new Uint8Array(count) };
  const bytes = [...magic, 1, 1, ...count, 0, ...registers.flatMap(bytesOf), ...bytesOf(endRegister)];
  return new Uint8Array([...bytes, ...uint16(checksumOf(new Uint8Array(bytes)))]);
}

/** Returns the registers before the last one, or what is wrong with the frame. */
export function readFrame(bytes: Uint8Array): Register[] | string {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  if (bytes.length < headerLength + 9) return 'The frame is too short';
  if (magic.some((byte, at) => bytes[at] !== byte)) return 'The frame begins with other letters';
  const count = view.getUint16(magic.length + 2);
  if (bytes[magic.length] !== 1 || bytes[magic.length + 1] !== 1 || bytes[headerLength - 1] !== 0)
    return 'The frame has another head';

  const checksumOffset = bytes.length - 2;
  const registers: Register[] = [];
  let offset = headerLength;
  while (offset + 5 <= checksumOffset && registers.at(-1)?.id !== registerIds.end) {
    const [id, length, type] = [view.getUint16(offset), view.getUint16(offset + 2), view.getUint8(offset + 4)];
    registers.push({ id, type, data: bytes.slice(offset + 5, offset + 5 + length) });
    offset += 5 + length;
  }
  const last = registers.pop();
  if (last?.id !== registerIds.end) return 'The last register is missing';
  if (offset !== checksumOffset) return 'The last register is in another place';
  const repeatsCount = last.type === registerTypes.uint32 && last.data.join() === uint16(count).join();
  if (count !== registers.length || !repeatsCount) return 'The registers are counted otherwise';
  return view.getUint16(checksumOffset) === checksumOf(bytes.slice(0, -2)) ? registers : 'The checksum differs';
}
