import { readdir, readFile } from 'node:fs/promises';
import { expect, it } from 'vitest';
import { hasIcon } from '../../../tests/hasIcon';
import { knownNames } from '../../../tests/knownNames';
import { shapeOf } from './shapes';

it('has a shape for every name', () => {
  expect(knownNames.filter((name) => !hasIcon(name))).toEqual([]);
});

/** Matches icons as passed to views, except composed names. `iconText` matches texts that can only be icons. */
const iconProp = /(?<=<Icon\s+name=|\bicon=|\bicon: |\bleading=)(?:"[^"]+"|'[^']+'|\{[^{}<(`]+\})/g;
const iconText = /'(?:qci-|qelvo-icon-|material:|assets\/icons\/)[^'\n]+'/g;

it('has a shape for every name in the code', async () => {
  const files = await readdir('src', { recursive: true });
  const namesByFile = files.map(async (file) => {
    if (!/\.tsx?$/.test(file) || file.includes('.test.')) return [];
    const code = await readFile(`src/${file}`, 'utf8');
    const iconProps = file.endsWith('x') ? (code.match(iconProp) ?? []) : [];
    return [...iconProps, ...(code.match(iconText) ?? [])].flatMap(
      (place) => place.replaceAll(/[!=]== '\w+'/g, '').match(/(['"]).+?\1/g) ?? [],
    );
  });
  const names = new Set((await Promise.all(namesByFile)).flat().map((name) => name.slice(1, -1)));
  expect(names.size).toBeGreaterThan(100);
  expect([...names].filter((name) => !hasIcon(name))).toEqual([]);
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

it('accepts no name that is only similar', () => {
  expect(['qci-lock ', 'QCI-LOCK', 'lock', 'toString', ''].filter(hasIcon)).toEqual([]);
});
