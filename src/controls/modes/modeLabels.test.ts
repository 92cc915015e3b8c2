import { expect, test } from 'vitest';
import { setCatalogTexts } from '../../core/texts/catalogTexts';
import { modeLabel } from './modeLabels';

test('a mode has shorter names for narrow tiles, and finally only its icon', () => {
  const keys = ['short.economy', 'letter.economy', 'short.summer', 'short.schedule', 'short.scheduleTiny'];
  const entry = (key: string) => [`controllers.widgets.circuit.modes.${key}`, { ru: key, en: key }] as const;
  setCatalogTexts(new Map(keys.map(entry)));
  const control = 'working-mode';
  expect(modeLabel(control, 1, 'Экономичный').labels).toEqual([
    'Экономичный',
    'short.economy',
    'letter.economy',
    'Экон.',
  ]);
  expect(modeLabel(control, 4, 'Летний режим').labels).toEqual(['Летний режим', 'short.summer', '']);
  expect(modeLabel(control, 6, 'По расписанию').labels).toEqual([
    'По расписанию',
    'short.schedule',
    'short.scheduleTiny',
    '',
  ]);
  expect(modeLabel(control, 7, 'Ручной').labels).toEqual(['Ручной', 'Ручн.', '']);
  expect(modeLabel('tile-boiler-mode', 1, 'Теплоноситель в полу').labels).toEqual(
    Array(2).fill('Теплоноситель в полу'),
  );
  expect(modeLabel(undefined, 1, 'По воде').labels).toEqual(['По воде', 'воде']);
});
