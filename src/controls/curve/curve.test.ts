import { expect, test } from 'vitest';
import {
  type CurveLimits,
  defaultCurve,
  fixedNumbers,
  readCurve,
  sampleCurve,
  setpointOf,
  usualLimits,
  windowFor,
} from './curve';
import { positionOn } from './CurveChart';
import { CurveDraft } from './curveDraft';
import { namePosition, namesToRaise } from './curveNames';
import { smoothCurve } from './smoothCurve';

const at = (...outsides: number[]) => outsides.map((outside) => ({ outside, setpoint: 50 }));
const draftOf = (...outsides: number[]) => new CurveDraft('17', at(...outsides), usualLimits);
const outsidesOf = (draft: CurveDraft) => draft.points!.map(({ outside }) => outside);

test.each([
  ['1', -45, 31.5],
  ['1', 20, 20.6],
  ['7', 13, 35.3],
  ['16', 0, 99.9],
])('curve %s at %d °C outside gives %d °C, as controllers calculate it', (number, outside, setpoint) => {
  expect(setpointOf(number, outside)).toBe(setpoint);
});

test('curves run from warm to cold and include the shift', () => {
  const [first, ...rest] = sampleCurve('1', -3);
  expect(first!.setpoint).toBeCloseTo(17.6);
  expect([first!.outside, rest.length, rest.at(-1)!.outside]).toEqual([20, 120, -45]);
});

test('the names of the fixed curves do not overlap; crowded ones at the top take two lines', () => {
  const window = windowFor([]);
  const places = fixedNumbers.map((name) => positionOn(window, true, namePosition(sampleCurve(name), window)));
  const raised = namesToRaise(places);
  const lines = [true, false].map((isRaised) => places.filter(([, y], at) => !y && raised.has(at) === isRaised));
  for (const line of lines) {
    const across = line.map(([x]) => x).toSorted((one, other) => one - other);
    for (const [at, x] of across.slice(1).entries()) expect(x - across[at]!).toBeGreaterThan(0.06);
  }
});

test('the chart extends by whole tens to fit the own curve', () => {
  expect(windowFor([])).toEqual({ outside: [-45, 20], setpoint: [20, 100] });
  expect(windowFor([{ outside: -52.5, setpoint: 104 }])).toEqual({ outside: [-60, 20], setpoint: [20, 110] });
});

test.each<[number, number, number, number, number[][]]>([
  [
    -10,
    40,
    0,
    100,
    [
      [-10, 70],
      [20, 30],
    ],
  ],
  [
    -10,
    40,
    35,
    60,
    [
      [-10, 60],
      [20, 35],
    ],
  ],
  [
    25,
    40,
    20,
    60,
    [
      [25, 60],
      [40, 30],
    ],
  ],
])('a new own curve within %d to %d and %d to %d has the points %j', (cold, warm, low, high, expected) => {
  const limits: CurveLimits = {
    ...usualLimits,
    outside: { min: cold, max: warm, isInverted: true },
    setpoint: { min: low, max: high },
  };
  expect(defaultCurve(limits).map(({ outside, setpoint }) => [outside, setpoint])).toEqual(expected);
});

test('a moved point stays between its neighbours and within the limits', () => {
  const draft = draftOf(-20, 0, 10);
  draft.move(1, { outside: -25 });
  expect(outsidesOf(draft)).toEqual([-20, -19.9, 10]);
  draft.move(1, { outside: 15, setpoint: 120 });
  expect(draft.points![1]).toEqual({ outside: 9.9, setpoint: 100 });
  for (const [outside, next] of [
    [0.2, 0.3],
    [0.25, 0.4],
  ] as const) {
    const close = draftOf(outside, 5);
    close.move(1, { outside: 0.1 });
    expect(outsidesOf(close)).toEqual([outside, next]);
  }
  const crowded = draftOf(0, 0.1, 0.2);
  crowded.move(1, { outside: 5 });
  expect(outsidesOf(crowded)).toEqual([0, 0.1, 0.2]);
});

test('points are added in order, up to the maximum of the controller', () => {
  const draft = draftOf(-45, 20);
  draft.add({ outside: 0.04, setpoint: 50 });
  expect([outsidesOf(draft), draft.selectedIndex, draft.isChanged]).toEqual([[-45, 0, 20], 1, true]);
  draft.startAdding();
  draft.add({ outside: 0.02, setpoint: 70 });
  expect([outsidesOf(draft), draft.isAdding]).toEqual([[-45, 0, 20], false]);
  for (const outside of [1, 2, 3, 4, 5, 6]) draft.add({ outside, setpoint: 50 });
  expect(draft.points).toHaveLength(8);
  draft.startAdding();
  expect(draft.isAdding).toBe(false);
});

test('in the old cabinet, a tap selects or deselects a point, and a drag keeps the selection', () => {
  const draft = new CurveDraft('17', at(-45, 0, 20), usualLimits, true);
  const taps = [1, 1, 2].map((point) => {
    draft.toggle(point);
    return draft.selectedIndex;
  });
  expect(taps).toEqual([1, undefined, 2]);
  draft.grab(1);
  draft.drag({ outside: 5, setpoint: 40 });
  draft.release();
  draft.drag({ outside: 9, setpoint: 40 });
  expect([outsidesOf(draft), draft.selectedIndex]).toEqual([[-45, 5, 20], 2]);
});

test('two points always remain, and an update of the object replaces the edits', () => {
  const draft = draftOf(-45, 0, 20);
  draft.remove(1);
  draft.remove(1);
  expect(outsidesOf(draft)).toEqual([-45, 20]);
  draft.replace(at(-10, 10));
  expect([outsidesOf(draft), draft.isChanged]).toEqual([[-10, 10], false]);
});

test('invalid points are left out of a stored curve', () => {
  expect(readCurve([{ setpoint: 50, outside: 0 }, null, { setpoint: '50', outside: 0 }, 7])).toEqual(at(0));
  expect(readCurve({ setpoint: 50, outside: 0 })).toEqual([]);
});

test('a smooth curve runs through its points, without a bend at its ends', () => {
  const point = (outside: number, setpoint: number) => ({ outside, setpoint });
  const curve = smoothCurve([point(-20, 60), point(0, 50), point(20, 20)]);
  const at = (outside: number) => curve.find((sample) => sample.outside === outside)!.setpoint;
  expect([-20, -10, 0, 10, 20].map(at)).toEqual([60, 56.875, 50, 36.875, 20]);
  expect([smoothCurve([]), smoothCurve([point(5, 40)])]).toEqual([[], [point(5, 40)]]);
});
