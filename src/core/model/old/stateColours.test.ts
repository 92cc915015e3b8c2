import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from './records/parse';
import { codeColour, configColour, sensorColour, stateTextColour } from './stateColours';

test('both forms of stored colours are read', () => {
  const config = (cnx: string) => configColour(parseObjectRecord({ config: { colors: { cnx } } }), 'cnx');
  expect(['#00ff00FF', '#00ff00', 'ff,0000', ''].map(config)).toEqual(['#00ff00', '#0000ff', '#008080', '#008080']);
  const sensor = (cnx: string) => sensorColour(parseObjectRecord({ lk_settings: { state_color: { cnx } } }), 'cnx');
  expect(['#ff0000', 'ff,0000'].map(sensor)).toEqual(['#ff0000', '#0bc40b']);
  expect(sensorColour(parseObjectRecord({}), 'brk')).toBe('#9e9e9e');
});

test.each([
  [{ cloud_type: 7041, state: { state: { val: 31 } } }, '#569ad4'],
  [{ cloud_type: 6944, state: { state: { val: 4 } } }, '#569ad4'],
  [{ cloud_type: 7041, lk: { state: 255 } }, '#6c6d6f'],
  [{ cloud_type: 32777, state: { state: 1030 } }, '#d3d4d3'],
  [{ cloud_type: 417, lk: { state: 9 }, lk_settings: { state_color: { brk: '123456' } } }, '#123456'],
  [{ cloud_type: 1893, lk: { state: 10 }, info: { type: { system_type: 3001 } } }, '#9e9e9e'],
  [{ cloud_type: 1893, lk: { state: 10 }, info: { type: { system_type: 3002 } } }, '#ff0000'],
  [{ cloud_type: 1893, lk: { state: 5 } }, '#0bc40b'],
] as [JsonMap, string][])('the state of %j is written in %s', (json, colour) => {
  expect(stateTextColour(parseObjectRecord(json), true)).toBe(colour);
});

test('some codes have another colour on dark screens, and for heating', () => {
  expect([
    codeColour(1030, false),
    codeColour(1030, true),
    codeColour(4, true, 'heating'),
    codeColour(7, false),
  ]).toEqual(['#d3d3d3', '#6c6d6f', '#ffffff', '#000000']);
});

test.each([
  ['#0bc40b', [5, 8, 13, 18, 20, 114, 116]],
  ['#ff0000', [1, 2, 3, 4, 9, 10, 11, 21, 112, 119, 123, 127, 254]],
  ['#6c6d6f', [14, 16, 17, 30, 111, 113, 115, 117, 120, 121, 124, 125, 128, 130, 139, 255, 321, 1030]],
  ['#569ad4', [15, 31, 118, 122, 126, 129]],
  ['#fa8400', [19]],
])('%s is the colour of the codes %j', (colour, codes) => {
  expect(codes.filter((code) => codeColour(code, true) !== colour)).toEqual([]);
});
