import { expect, test } from 'vitest';
import type { JsonMap } from '../../core/json/json';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { valueLine, valuePair } from './values';

const record = (cloud_type: number, json: JsonMap) => parseObjectRecord({ id: 1, cloud_type, ...json });
const limits = (pm_min: number, pm_max: number, more: JsonMap = {}) => ({ config: { pm_min, pm_max, ...more } });

test.each<[number, JsonMap, string]>([
  [1889, limits(5, 30), '5°...30°'],
  [1569, limits(20, 80), '20%...80%'],
  [1889, { config: { pm_max: 30 } }, '--...30°'],
  [1892, limits(15.4, 29.6), '15°...30°'],
  [321, limits(30, 100), '30%'],
  [385, limits(4.5, 12), '4.5%...12%'],
  [385, limits(0.5, 9.96, { unit: 'mA' }), '0.50mA...10mA'],
  [385, limits(-100, -4.5), '-100%...-4.5%'],
  [1539, { config: {} }, '0...0ppm'],
  [1891, limits(4, 20, { remap: { units: 'mA' } }), '4mA...20mA'],
  [1893, { config: { pm_max: 10 } }, '0...10'],
  [1893, { ...limits(0, 10), info: { type: { system_type: 2001 } } }, '0...10'],
  [1893, { ...limits(0, 10), info: { type: { system_type: 3000 } } }, ''],
  [1891, { ...limits(0, 10), info: { type: { system_type: 0 } } }, ''],
  [353, { config: { device: { id: 2, name: 'Gate', cloud_type: 7041 } } }, 'Gate'],
  [353, {}, ''],
])('the line of kind %i with %j is "%s"', (kind, json, line) => {
  expect(valueLine(record(kind, json))).toBe(line);
});

test.each<[number, JsonMap, string[]]>([
  [1480, { state: { output: 12.4, output_units: 'mA' } }, ['12mA', '--']],
  [1480, { state: { output: 57, output_units: '%', input: 4.2, input_units: 'V' } }, ['57%', '4V']],
  [1481, { state: { output: 99.6, input: 38 } }, ['100%', '38Вт']],
  [8, { config: { value: 45 }, state: { agent_value: 45.25 } }, ['45.0°', '45.3°']],
  [160, { config: { value: 45.25 }, state: { agent_value: 41 } }, ['45.25°', '41.0°']],
  [160, {}, ['0.0°', '--']],
])('the values of kind %i with %j are %j', (kind, json, values) => {
  expect(valuePair(record(kind, json)).map(({ value }) => value)).toEqual(values);
});
