/*
 * Checks from which firmware time a controller has a feature, by setting the model code and build
 * time of a bare record. Features with a known day are tested on that day and the day before, and
 * the one with an exact time to the second.
 */
import { expect, test } from 'vitest';
import { hasAutomaticModes, hasFeature } from './controller';
import { ObjectRecord } from './records/objectRecord';

const flint = 0x40;
const dune = 0x33;

/** A programme whose controller has firmware built at noon on the given day. */
const record = (model: number, day: string) =>
  new ObjectRecord({ system_info_dev: model, system_vermain_ts: new Date(`${day}T12:00`).getTime() / 1000 });

test.each([
  ['extendedCircuits', flint, '2023-09-07'],
  ['extendedCircuits', dune, '2023-08-29'],
  ['warmPeriod', flint, '2024-03-18'],
  ['warmPeriod', dune, '2024-04-09'],
  ['extendedAntilegionella', flint, '2023-02-26'],
  ['inversePump', flint, '2023-09-07'],
] as const)('%s came to controllers of the model %i on %s', (feature, model, day) => {
  // A string with only a date is parsed as UTC and toISOString writes UTC, so this gives the
  // previous calendar day in any time zone.
  const before = new Date(new Date(day).getTime() - 86_400_000).toISOString().slice(0, 10);
  expect([hasFeature(record(model, before), feature), hasFeature(record(model, day), feature)]).toEqual([false, true]);
});

// The limit is one millisecond before 10:45:03 UTC on 7 September 2023, and the comparison is
// strict, so 1694083503 is the first second that passes.
test('heat requests came with a firmware of a certain second', () => {
  const programme = (seconds: number) => new ObjectRecord({ system_info_dev: flint, system_vermain_ts: seconds });
  expect([1694083502, 1694083503].map((seconds) => hasFeature(programme(seconds), 'heatRequests'))).toEqual([
    false,
    true,
  ]);
});

test('the last generation has all features, older ones only their own', () => {
  const features = ['extendedCircuits', 'heatRequests', 'emergencyNotices', 'warmPeriod', 'inversePump'] as const;
  const known = (model: number) => features.filter((feature) => hasFeature(record(model, '2026-01-01'), feature));
  expect(known(0x50)).toEqual(features);
  expect(known(dune)).toEqual(['extendedCircuits', 'warmPeriod']);
  expect(known(0x32)).toEqual([]);
  // Both 0x50 and 0x70 count as Nova, but automatic modes ask for the code 0x70 itself or for
  // Flint, so 0x50 is left out.
  expect([0x50, 0x70, flint, dune].filter((model) => hasAutomaticModes(record(model, '2026-01-01')))).toEqual([
    0x70,
    flint,
  ]);
});
