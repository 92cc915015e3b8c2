import { expect, test } from 'vitest';
import { SampleHome } from '../../../../tests/showcase/sampleHome';
import type { Sparkline } from '../../../core/catalog/widgets';
import { Notices } from '../../../core/notices';
import { trendPath } from './trend';

const line = (line: number): Sparkline => ({ kind: 'line', line, windowMinutes: 60 });

test.each([
  ['a thermometer', 0x100c001, 2, 2, 'state.value'],
  ['a boiler', 0x1024001, 22, 2, 'dashboard.heating.temperature'],
  ['a boiler', 0x1024001, 20, 2, 'dashboard.dhw.temperature'],
  ['a boiler', 0x1024001, 21, 2, 'dashboard.dhw.temperature'],
  ['a circuit', 0x2005001, 2, 2, 'dashboard.actual'],
  ['a meter with one phase', 0x1018001, 5, 2, 'dashboard.phases.a.power'],
  ['a meter with three phases', 0x1018002, 5, 8, 'dashboard.total_power'],
  ['a mixer', 0x101a001, 2, 2, 'dashboard.coolant.value'],
  ['a Buderus module', 0x1028001, 2, 2, 'dashboard.outside.smoothed'],
  ['a Buderus module', 0x1028001, 2, 3, 'dashboard.dhw.actual'],
  ['a Buderus module', 0x1028001, 2, 4, 'dashboard.supply.actual'],
  ['a Buderus module', 0x1028001, 2, 5, 'dashboard.return.actual'],
  ['a Buderus module', 0x1028001, 2, 14, 'dashboard.room.actual'],
  ['a Buderus module', 0x1028001, 2, 15, 'dashboard.supply.actual'],
])('the chart of %s (type %i, preset %i, line %i) ends with %s', (_, type, id, index, path) => {
  const object = new SampleHome(new Notices()).open(type);
  expect(trendPath(object, { id, size: 1, sparkline: line(index) })).toBe(path);
});
