import { writeDecimal } from '../../ui/fields/number';

/** A temperature with all the decimals that it has, one at least; undefined for none. */
export const degrees = (value: number | undefined) => (value === undefined ? undefined : `${writeDecimal(value)}°`);
