import { writeDecimal } from '../../ui/fields/number';

/** Formats a temperature with all its decimals, at least one. */
export const degrees = (value: number | undefined) => (value === undefined ? undefined : `${writeDecimal(value)}°`);
