export interface TypeCode {
  /** 1: a device, systems included; 2: a programme. */
  kind: number;
  /** The number within the kind: programme 3 is a schedule. */
  subtype: number;
  /** The code without its variant; the catalog groups types by it. */
  family: number;
  /** Whether it is a controller. */
  isSystem: boolean;
}

const systemFamily = 0x1001000;

/** What the bits of a new-cabinet object's "type" say. */
export function typeCode(code: number): TypeCode {
  const family = (code & ~0xfff) >>> 0;
  return { kind: (code >> 24) & 3, subtype: (code >> 12) & 0xfff, family, isSystem: family === systemFamily };
}

/** A type code as settings and the catalog write it: "0x02006001". */
export function typeKey(code: number): string {
  return `0x${(code >>> 0).toString(16).padStart(8, '0')}`;
}
