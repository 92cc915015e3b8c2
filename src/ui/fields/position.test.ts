import { expect, test } from 'vitest';
import { readPosition, writePosition } from './position';

test.each([
  ['55.751244, 37.618423', '55.751244, 37.618423'],
  ['55,751244 37,618423', '55.751244, 37.618423'],
  ['-33.5 -70', '-33.5, -70'],
  ['55°45′30″N 37°37\'0"E', '55.758333, 37.616667'],
  ['N 55.75 W 37.62', '55.75, -37.62'],
  ['37.62E, 55.75N', '55.75, 37.62'],
  ['55.75', undefined],
  ['91, 10', undefined],
  ['55.75N 37.62N', undefined],
  ['дом у озера', undefined],
])('reads "%s" as a position', (text, place) => {
  const position = readPosition(text);
  expect(position && writePosition(position)).toBe(place);
});
