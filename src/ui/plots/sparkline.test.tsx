import { expect, test } from 'vitest';
import { setTimezone } from '../../core/texts/displayTime';
import { setTexts } from '../../core/texts/translate';
import { draw, texts } from '../navigation/testStage';
import { smoothPath } from './smoothPath';
import { BackwardTimes, Sparkline } from './Sparkline';

const hour = 3_600_000;
const end = Date.UTC(2026, 0, 10, 11, 5);

setTimezone(3);

test.each([
  ['ru', 24, 380, ['14:05', '−4 ч 48 мин', '−9 ч 36 мин', '−14 ч 24 мин', '−19 ч 12 мин', '−1 д']],
  ['en', 7.5, 420, ['14:05', '−1 h 30 min', '−3 h', '−4 h 30 min', '−6 h', '−7 h 30 min']],
  ['ru', 24, 170, ['14:05', '−9 ч 36 мин', '−19 ч 12 мин']],
  ['ru', 24, 20, ['14:05']],
  ['ru', 0, 160, []],
] as const)('%s: %d hours on %d pixels', async (language, hours, width, labels) => {
  setTexts(language, {});
  await draw(<BackwardTimes from={end - hours * hour} to={end} width={width} textScale={1} />);
  expect(texts('span')).toEqual(labels);
});

test('a curve stays between its points', () => {
  const path = smoothPath([
    { x: 0, y: 0 },
    { x: 10, y: 10 },
    { x: 20, y: 10 },
    { x: 30, y: 0 },
  ]);
  const heights = path
    .slice(1)
    .split(/[C ]/)
    .filter((_, index) => index % 2 === 1)
    .map(Number);
  expect([Math.min(...heights), Math.max(...heights)]).toEqual([0, 10]);
  expect(path).toContain('C13.33 10 16.67 10 20 10');
});

test('a line is labelled with its highest and lowest value, and needs two values', async () => {
  setTexts('ru', {});
  const points = [{ time: end - 2 * hour, value: 20 }, { time: end - hour / 2 }, { time: end, value: 24 }];
  await draw(<Sparkline points={points} from={end - 2 * hour} to={end} decimals={1} empty="nothing" />);
  expect(texts('span')).toEqual(['24,0', '20,0']);
  await draw(<Sparkline points={points.slice(1)} from={end - hour} to={end} decimals={1} empty="nothing" />);
  expect(texts('p')).toEqual(['nothing']);
});
