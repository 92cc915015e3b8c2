import { text } from '../source';

/** How the drive of a mixing valve is controlled. */
export const zeroToTen = text('0–10 В', '0–10 В', '0–10 V');
export const highVoltage = text('220 В', '220 В', '220 V');
