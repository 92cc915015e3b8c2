import { afterEach, expect, it, vi } from 'vitest';
import type { WallTime } from '../../core/texts/displayTime';
import { localZone } from './pickZone';
import { clampTime, clockSpan, type Part, turnPart, valuesOf } from './timeParts';

const at = (text: string): WallTime => {
  const [year, month, day, hour, minute] = text.split(/\D/).map(Number) as [number, number, number, number, number];
  return { year, month, day, hour, minute, second: 0 };
};
const span = { earliest: at('2024-05-15 10:30'), latest: at('2025-02-10 08:00') };

it.each<[from: string, part: Part, value: number, to: string]>([
  ['2024-03-31 09:07', 'month', 2, '2024-02-29 09:07'],
  ['2023-03-31 09:07', 'month', 2, '2023-02-28 09:07'],
  ['2024-02-29 09:07', 'year', 2025, '2025-02-28 09:07'],
  ['2106-03-31 09:07', 'month', 2, '2106-02-07 06:07'],
])('from %s, turning the %s to %d leads to %s', (from, part, value, to) => {
  expect(turnPart(at(from), part, value, clockSpan)).toEqual(at(to));
});

it.each<[time: string, part: Part, first: number, last: number]>([
  ['2024-05-20 12:00', 'day', 15, 31],
  ['2024-06-20 12:00', 'day', 1, 30],
  ['2024-05-15 12:00', 'hour', 10, 23],
  ['2024-05-15 10:45', 'minute', 30, 59],
  ['2025-02-10 08:00', 'minute', 0, 0],
])('at %s the %s goes from %d to %d', (time, part, first, last) => {
  const values = valuesOf(part, at(time), span);
  expect([values[0], values.at(-1)]).toEqual([first, last]);
});

it('moves a time outside the span to its nearer end', () => {
  expect(clampTime(at('2023-12-31 23:00'), span)).toEqual(span.earliest);
  expect(clampTime(at('2025-02-10 08:01'), span)).toEqual(span.latest);
});

afterEach(() => void vi.unstubAllEnvs());

it.each([
  ['Asia/Kolkata', 20],
  ['Europe/Moscow', 12],
  ['America/Argentina/Buenos_Aires', -12],
])('the zone of a phone in %s is %d', (place, expected) => {
  vi.stubEnv('TZ', place);
  expect(localZone()).toBe(expected);
});
