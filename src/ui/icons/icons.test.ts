import { expect, it } from 'vitest';
import { hasIcon } from './hasIcon';
import { knownNames } from './knownNames';
import { shapeOf } from './shapes';

it('has a shape for every name', () => {
  expect(knownNames.filter((name) => !hasIcon(name))).toEqual([]);
});

it.each([
  ['qci-programs-2', 'assets/icons/front_programs.svg'],
  ['qci-monitoring-system-40', 'QelvoMonitoringSystem40'],
  ['qci-adapter-0-10v', 'QelvoAdapter010v'],
  ['qci-current-loop-sensor-4-20ma', 'QelvoCurrentLoopSensor420ma'],
])('draws %s like %s', (name, other) => {
  expect(shapeOf(name)).toBeDefined();
  expect(shapeOf(name)).toBe(shapeOf(other));
});

it('knows no name that differs by a letter', () => {
  expect(['qci-lock ', 'QCI-LOCK', 'lock', 'toString', ''].filter(hasIcon)).toEqual([]);
});
