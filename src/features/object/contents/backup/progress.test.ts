import { beforeAll, expect, test } from 'vitest';
import type { Json } from '../../../../core/json/json';
import { setCatalogTexts } from '../../../../core/texts/catalogTexts';
import { setTimezone } from '../../../../core/texts/displayTime';
import { setTexts } from '../../../../core/texts/translate';
import { backupDate, backupFileName } from './fileName';
import { processTypes, stageOf } from './progress';

beforeAll(() => {
  setTexts('ru', {});
  const texts = { Upload: 'upload', UploadBytes: '{ready}/{size}', Created: 'created' };
  setCatalogTexts(new Map(Object.entries(texts).map(([key, ru]) => [`app.backupStage${key}`, { ru }])));
});

test.each<[number, Json, string, number | undefined]>([
  [8, { size: 2_000_000, ready: 500_000 }, '0,5/2', 25],
  [8, { size: 48_000, ready: 12_000 }, 'upload', 25],
  [9, { percent: 140 }, 'upload', 100],
  [8, { size: 0, ready: 50 }, 'upload', undefined],
  [8, null, 'upload', undefined],
  [7, { size: 2, ready: 1 }, 'created', undefined],
])('process %s with %j', (type, data, text, percent) => {
  expect(stageOf('create', { key: 'p', objectId: 5, type, data })).toEqual({
    title: expect.any(String),
    text,
    percent,
  });
});

test('a backup and a restore have different types of processes', () => {
  expect(processTypes).toEqual({ create: [7, 8, 9], restore: [15] });
});

test('a downloaded backup is named after its object and time', () => {
  setTimezone(3);
  const createdAt = Date.UTC(2024, 2, 5, 11, 7) / 1000;
  expect(backupFileName(' a/b:c ', { id: 1, name: 'x.BIN', createdAt })).toBe('a_b_c 2024-03-05 14-07.BIN');
  expect(backupFileName(' ', { id: 1, name: '', createdAt })).toBe('backup 2024-03-05 14-07.bin');
  expect(backupDate({ id: 1, name: '', createdAt })).toBe('5 марта 2024 г., 14:07');
  setTimezone(undefined);
});
