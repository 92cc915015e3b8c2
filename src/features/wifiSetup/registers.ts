import { buildSettings } from '../../platform/buildSettings';

/** One value of a controller, as sent over the controller's access point. */
export interface Register {
  id: number;
  data: Uint8Array;
}

export const registerIds = {
  marker: 0x3508,
  serial: 0x3524,
  otherSerial: 0x3707,
  ssid: 0xf800,
  password: 0xf802,
} as const;

const endMarker = 0x7fff;
const textType = 0x20;
const uint32Type = 0x03;
const magic = new TextEncoder().encode(buildSettings.accessPoint?.magic ?? '');
const headerLength = 5;
/** A register begins with its id, its length and its type. */
const registerHeaderLength = 5;

/** CRC-16/MODBUS. Frames have the high byte first. */
export function checksumOf(bytes: Uint8Array): number {
  let sum = 0xffff;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit++) sum = sum & 1 ? (sum >> 1) ^ 0xa001 : sum >> 1;
  }
  return sum;
}

export function buildFrame(registers: readonly Register[]): Uint8Array {
  const uint16 = (value: number) => [value >> 8, value & 0xff];
  const count = uint16(registers.length);
  const registerBytes = ({ id, data }: Register, type: number) => [
    ...uint16(id),
    ...uint16(data.length),
    type,
    ...data,
  ];
  const frame = [
    ...magic,
    1,
    1,
    ...count,
    0,
    ...registers.flatMap((register) => registerBytes(register, textType)),
    ...registerBytes({ id: endMarker, data: Uint8Array.from(count) }, uint32Type),
  ];
  return Uint8Array.from([...frame, ...uint16(checksumOf(Uint8Array.from(frame)))]);
}

/** Parses a frame; undefined if it is incomplete or its checksum is wrong. */
export function readFrame(bytes: Uint8Array): Register[] | undefined {
  if (bytes.length < magic.length || magic.some((byte, at) => bytes[at] !== byte)) return undefined;
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  const registers: Register[] = [];
  let position = magic.length + headerLength;
  while (position + registerHeaderLength <= bytes.length) {
    const id = view.getUint16(position);
    const start = position + registerHeaderLength;
    position = start + view.getUint16(position + 2);
    // At least the two bytes of the checksum must follow.
    if (position + 2 > bytes.length) return undefined;
    if (id === endMarker) return view.getUint16(position) === checksumOf(bytes.subarray(0, -2)) ? registers : undefined;
    registers.push({ id, data: bytes.slice(start, position) });
  }
  return undefined;
}

export function registerText(registers: readonly Register[], id: number): string | undefined {
  const data = registers.find((register) => register.id === id)?.data;
  return new TextDecoder().decode(data).replaceAll('\0', '').trim() || undefined;
}
