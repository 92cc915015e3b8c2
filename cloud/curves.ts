/** How far a reading deviates from its usual value at a time (in milliseconds); the id shifts the curve. */
export type Curve = (time: number, id: number) => number;

/** The time zone of the homes, in hours ahead of UTC. */
const hoursAheadOfUtc = 3;
export const hourOf = (time: number) => (time / 3_600_000 + hoursAheadOfUtc) % 24;
export const dayOf = (time: number) => Math.floor((time / 3_600_000 + hoursAheadOfUtc) / 24);

const wave = (time: number, minutes: number, id = 0) => Math.sin((2 * Math.PI * time) / (60_000 * minutes) + id);
const warmestAt = (time: number, hour: number) => Math.cos((2 * Math.PI * (hourOf(time) - hour)) / 24);
const peakAt = (time: number, hour: number, width: number) => Math.exp(-(((hourOf(time) - hour) / width) ** 2));
const isNight = (time: number) => hourOf(time) < 6 || hourOf(time) >= 23;
/** 0 by day and 1 at night, with a transition of one hour. */
const nightLevel = (time: number) => {
  const hour = hourOf(time);
  return Math.min(1, Math.max(0, hour > 12 ? hour - 23 : 7 - hour));
};

const burningShare = 0.35;
const cyclePosition = (time: number, minutes: number, id: number) => (time / (60_000 * minutes) + id / 7) % 1;

/** Rises from −1 to 1 while a burner works, then slowly falls. */
function burnerWave(time: number, minutes: number, id: number) {
  const position = cyclePosition(time, minutes, id);
  return position < burningShare
    ? (2 * position) / burningShare - 1
    : 1 - (2 * (position - burningShare)) / (1 - burningShare);
}

/** An irregular wave. */
const irregularWave = (time: number, minutes: number, id: number) =>
  (wave(time, minutes, id) + wave(time, 2.37 * minutes, 3 * id) + wave(time, 0.41 * minutes, 5 * id)) / 3;

export const room: Curve = (time, id) => 0.9 * warmestAt(time, 18) + 0.4 * irregularWave(time, 150, id);
export const outdoors: Curve = (time, id) =>
  4 * warmestAt(time, 15) + 1.5 * wave(time, 4300) + 0.9 * irregularWave(time, 130, id);
export const air: Curve = (time, id) =>
  4 * irregularWave(time, 300, id) + 14 * peakAt(time, 7.2, 0.4) + 18 * peakAt(time, 21.5, 0.6);
export const coolant: Curve = (time, id) =>
  1.5 * burnerWave(time, 95, id) + 2 * irregularWave(time, 400, id) - 8 * nightLevel(time);
export const tank: Curve = (time, id) =>
  3 * burnerWave(time, 190, id) - 7 * peakAt(time, 7.5, 0.4) - 9 * peakAt(time, 21, 0.5);
export const pressure: Curve = (time, id) => 0.12 * warmestAt(time, 18) + 0.03 * irregularWave(time, 240, id);
export const burner: Curve = (time, id) =>
  5 * burnerWave(time, 95, id + 2) + 9 * irregularWave(time, 400, id) - 15 * nightLevel(time);
export const load: Curve = (time, id) =>
  0.35 * peakAt(time, 7.5, 0.9) + 0.9 * peakAt(time, 19.5, 1.6) + 0.08 * wave(time, 23, id) + 0.05 * wave(time, 7, id);
export const wholeLoad: Curve = (time, id) => load(time, id) + load(time, id + 1) + load(time, id + 2);
export const voltage: Curve = (time, id) => 1.2 * wave(time, 17, id) - 2.5 * peakAt(time, 19.5, 2);
export const nightSetback: Curve = (time) => (isNight(time) ? -5 : 0);
export const steady: Curve = (time, id) => 0.6 * irregularWave(time, 140, id);
/** 1 while a burner works, otherwise 0. */
export const flame: Curve = (time, id) => (cyclePosition(time, 95, id) < burningShare ? 1 : 0);
