import { expect, test } from 'vitest';
import { draw } from '../navigation/testStage';
import { PercentRing } from './PercentRing';

test('the shares of a ring follow one another, each in its colour', async () => {
  const segments = [
    { percent: 20, colour: '0bc40b' },
    { percent: 30, colour: '#FF0000' },
    { percent: 10, colour: 'unknown' },
    { percent: 5, colour: 'FF' },
  ];
  await draw(<PercentRing segments={segments} />);
  const shares = [...document.querySelectorAll('circle')].slice(1).map((circle) => {
    const read = (name: string) => circle.getAttribute(name);
    return [read('stroke'), Number.parseFloat(read('stroke-dasharray')!), Math.abs(Number(read('stroke-dashoffset')))];
  });
  expect(shares).toEqual([
    ['#0bc40b', 20, 0],
    ['#FF0000', 30, 20],
    ['#BDBDBD', 10, 50],
    ['#0000FF', 5, 60],
  ]);
});
