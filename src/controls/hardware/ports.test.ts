import { expect, test } from 'vitest';
import { boardOf } from './ports';

const sensors = { Д1: [1, 1], Д2: [1, 2], Д3: [1, 3], Д4: [1, 4], Д5: [1, 5] };
const back = { ПИТ: [6, 0], Т1: [2, 1], Т2: [2, 2], 'Т3/КЛ': [2, 3], ABC: [4, 1], DEF: [4, 2], GHI: [4, 3] };
const radio = { Радио: [10, 0], ДОП: [9, 0] };

test.each([
  ['4.0', { ...sensors, ...radio, ...back }],
  ['Varno', { Д1: [1, 1], LoRa: [11, 0], ...radio, ...back }],
])('the ports of a controller %s have the types and addresses that its devices report', (line, places) => {
  const { ports } = boardOf(line);
  expect(Object.fromEntries(ports.map(({ label, type, address }) => [label, [type, address]]))).toEqual(places);
});
