import { expect, test } from 'vitest';
import { Palette } from '../colours/Palette';
import { draw } from '../navigation/testStage';
import { Segments } from './Segments';

const values = ['a', 'b', 'c'];

test.each([
  ['b', [-1, 0, -1]],
  // Otherwise the keyboard couldn't reach any.
  ['other', [0, 0, 0]],
])('Tab leads to the chosen one of several buttons: %s', async (value, tabIndexes) => {
  const options = values.map((option) => ({ value: option, label: option }));
  const entries = values.map((entry) => ({ value: entry, look: () => entry }));
  await draw(
    <>
      <Segments label="Segments" options={options} value={value} onChange={() => {}} />
      <Palette label="Palette" entries={entries} value={value} onChoose={() => {}} id="palette" />
    </>,
  );
  const radios = [...document.querySelectorAll<HTMLElement>('[role=radio]')];
  expect(radios.map(({ tabIndex }) => tabIndex)).toEqual([...tabIndexes, ...tabIndexes]);
});
