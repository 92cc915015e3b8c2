/*
 * Turns a device's numbers into the texts of its cards. Each Format pairs the type to read with a
 * writer, which returns undefined when there is nothing to show. Most temperatures go through
 * `unless`, which swaps certain codes for a text or for nothing and leaves the rest to degrees.
 */
import { twoDigits } from '../../../core/texts/dateText';
import { translate } from '../../../core/texts/translate';

/** How a value is read and written, with the codes that mean something other than a number. */
export interface Format {
  /** A "number" keeps its fraction. */
  type: 'integer' | 'number';
  write(value: number): string | undefined;
}

export type Names = Readonly<Record<number, string>>;

export const none = '--';
const noSensor = [110, 127];

export const amount = (suffix = ''): Format => ({ type: 'integer', write: (value) => value + translate(suffix) });
export const percent: Format = { type: 'integer', write: (value) => `${value} %` };
export const degrees: Format = { type: 'integer', write: (value) => `${value} °C` };
/**
 * Copies the format with its writer and changes the type alone, so the original still reads
 * integers.
 */
export const exact = (format: Format): Format => ({ ...format, type: 'number' });

const unless = (codes: readonly number[], text: string | undefined): Format => ({
  type: 'integer',
  write: (value) => (codes.includes(value) ? text && translate(text) : degrees.write(value)),
});

export const sensed = unless(noSensor, 'Нет датчика');
export const sensedOrNone = unless(noSensor, undefined);
export const sensedByBoiler = unless(noSensor, 'Датчик дефектен');
export const degreesBut = (code: number) => unless([code], undefined);

/** The setpoints of rooms come in half degrees. */
export const halfDegrees: Format = {
  type: 'integer',
  // The codes are checked before halving: 110 means no sensor, not 55 °C, while 43 gives "21.5
  // °C".
  write: (value) => (noSensor.includes(value) ? sensed.write(value) : degrees.write(value / 2)),
};

export const named = (names: Names, unknown = 'Неизвестно ({})'): Format => ({
  type: 'integer',
  write: (code) => (Object.hasOwn(names, code) ? translate(names[code]!) : translate(unknown, code)),
});

/** Seconds as "25:01:01". */
export const runtime: Format = {
  type: 'integer',
  write: (seconds) =>
    seconds < 0
      ? undefined
      : [Math.trunc(seconds / 3600), twoDigits(Math.trunc(seconds / 60) % 60), twoDigits(seconds % 60)].join(':'),
};
