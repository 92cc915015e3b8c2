import { text } from '../source';

/** Variants of mixing valves, by the control signal of the drive. */
export const zeroToTen = text('0–10 В', '0–10 В', '0–10 V');
export const highVoltage = text('220 В', '220 В', '220 V');
