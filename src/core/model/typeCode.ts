/** The kinds of types: devices, to which controllers belong, and programmes. */
export const deviceKind = 1;
export const programmeKind = 2;
export type ObjectKind = typeof deviceKind | typeof programmeKind;

/** The subtypes of some programmes. */
export const notificationProgramme = 1;
export const securityProgramme = 2;
const scheduleProgramme = 3;
const singleHeatingProgramme = 5;

export interface TypeCode {
  kind: ObjectKind;
  /** The number within the kind, such as `scheduleProgramme`. */
  subtype: number;
  /** The code without its variant; the catalog groups types by it. */
  family: number;
  isSystem: boolean;
}

/** A Buderus installation as a whole. */
export const boilerBlock = 0x1029001;
const systemFamily = 0x1001000;
const loraAdapters = 0x1011000;
const heatingWithCircuits = 0x2006000;
const blocks = [loraAdapters, 0x1013000, 0x1015000, 0x1019000, 0x101b000, 0x101d000, heatingWithCircuits];

/** Decodes the "type" of a new-cabinet object. */
export function typeCode(code: number): TypeCode {
  const family = (code & ~0xfff) >>> 0;
  const kind = ((code >> 24) & 3) as ObjectKind;
  return { kind, subtype: (code >> 12) & 0xfff, family, isSystem: family === systemFamily };
}

/** Whether a type is a whole family, and not one of its models. */
export const isFamily = (code: number): boolean => (code & 0xfff) === 0;

/** Whether a type is the first controller model, which differs in many ways. */
export const isFirstController = (code: number): boolean => code === 0x1001001;

/** Whether wireless devices connect through this type. */
export const isLoraAdapter = (code: number): boolean => typeCode(code).family === loraAdapters;

/** Whether a type is a heating programme that consists of circuits. */
export const hasCircuits = (code: number): boolean => typeCode(code).family === heatingWithCircuits;

/** Whether a type is a heating programme without circuits. */
export function isSingleHeating(code: number): boolean {
  const { kind, subtype } = typeCode(code);
  return kind === programmeKind && subtype === singleHeatingProgramme;
}

/** Whether a type is a programme that switches devices by a schedule. */
export function isScheduleProgramme(code: number): boolean {
  const { kind, subtype } = typeCode(code);
  return kind === programmeKind && subtype === scheduleProgramme;
}

/** Whether a type is made up of other devices or circuits. */
export const isBlock = (code: number): boolean => blocks.includes(typeCode(code).family);

/** Formats a type code as in settings and the catalog: "0x02006001". */
export function typeKey(code: number): string {
  return `0x${(code >>> 0).toString(16).padStart(8, '0')}`;
}
