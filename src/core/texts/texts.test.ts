import { autorun } from 'mobx';
import { expect, test } from 'vitest';
import { readDateText, writeDateText } from './dateText';
import { fromDisplayTime, setTimezone, toDisplayTime } from './displayTime';
import { durationText, exactDurationText } from './duration';
import { requestLanguage, setLanguage, shownLanguage } from './language';
import { readableNumber } from './readableNumber';
import { loadTexts, pluralText, setTexts, translate } from './translate';

test('each placeholder takes the next argument, a missing key is shown as it is', () => {
  setTexts('en', { 'from {} to {}': 'since {} until {}' });
  expect(translate('from {} to {}', 3, '$&')).toBe('since 3 until $&');
  expect(translate('constructor')).toBe('constructor');
});

test('a change of language redraws the texts, and the last of two loads wins', async () => {
  const seen: string[] = [];
  setTexts('ru', { Back: 'Назад' });
  const stop = autorun(() => seen.push(`${shownLanguage()} ${translate('Back')}`));
  const answers: ((text: string) => void)[] = [];
  const readAsset = () => new Promise<string>((resolve) => answers.push(resolve));
  const loads = [loadTexts('ru', readAsset), loadTexts('en', readAsset)];
  answers[1]!('{"Back":"Back"}');
  answers[0]!('{"Back":"Старое"}');
  await Promise.all(loads);
  stop();
  expect(seen).toEqual(['ru Назад', 'en Back']);
});

test.each([
  [undefined, 'uk', 'ru', 'en'],
  [undefined, 'en', 'en', 'en'],
  [undefined, 'ru', 'ru', 'ru'],
  ['en', 'ru', 'en', 'en'],
] as const)('choice %s on a device in %s: texts in %s, requests in %s', (chosen, device, texts, requests) => {
  expect(setLanguage(chosen, device)).toBe(texts);
  expect(requestLanguage()).toBe(requests);
});

test('plural forms follow the language', () => {
  setTexts('ru', { 'd.one': '{} день', 'd.few': '{} дня', 'd.many': '{} дней', 'd.other': '{} дн.' });
  expect([1, 3, 11, 21, 1.5].map((count) => pluralText('d', count))).toEqual([
    '1 день',
    '3 дня',
    '11 дней',
    '21 день',
    '1.5 дн.',
  ]);
  setTexts('en', { 'd.other': '{} days' });
  expect(pluralText('d', 1)).toBe('1 days');
});

test.each([
  ['21.50', '21,50'],
  ['-1234.5678', '-1\u{a0}234,5678'],
  ['+0.5', '+0,5'],
  ['−1234567', '−1\u{a0}234\u{a0}567'],
  ['1\u{a0}234,5', '1\u{a0}234,5'],
  ['1.2.3', '1.2.3'],
  ['—', '—'],
])('%s reads as %s in Russian, and stays in English', (text, russian) => {
  setTexts('en', {});
  expect(readableNumber(text)).toBe(text);
  setTexts('ru', {});
  expect(readableNumber(text)).toBe(russian);
});

test.each([
  [0, '1 m'],
  [119, '1 h'],
  [25 * 60, '1 d 1 h'],
  [48 * 60 + 59, '2 d'],
])('%d minutes read as %s', (minutes, text) => {
  setTexts('en', { 'durationDays.other': '{} d', 'durationHours.other': '{} h', 'durationMinutes.other': '{} m' });
  expect(durationText(minutes * 60_000)).toBe(text);
});

test.each([
  [0, '1 s'],
  [59_600, '60 s'],
  [61 * 60_000, '1 h 1 m'],
  [25 * 3_600_000 + 60_000, '1 d 1 h'],
  [24 * 3_600_000, '1 d'],
])('%d milliseconds read exactly as %s', (duration, text) => {
  const units = { days: 'd', hours: 'h', minutes: 'm', seconds: 's' };
  setTexts('en', Object.fromEntries(Object.entries(units).map(([name, u]) => [`Chart duration ${name}`, `{} ${u}`])));
  expect(exactDurationText(duration)).toBe(text);
});

test('reads back stored dates, and ISO texts', () => {
  const date = new Date(2026, 2, 1, 9, 5, 0, 7);
  expect(writeDateText(date)).toBe('2026-03-01 09:05:00.007');
  expect(readDateText(writeDateText(date))).toEqual(date);
  expect(readDateText('2026-03-01T09:05:00.007123Z')).toEqual(new Date(Date.UTC(2026, 2, 1, 9, 5, 0, 7)));
  expect(readDateText('2026-03-01')).toEqual(new Date(2026, 2, 1));
  expect(['', '1', '2026-13-01 00:00'].map(readDateText)).toEqual([undefined, undefined, undefined]);
});

test('the clock on screen follows the chosen zone, and back', () => {
  const instant = new Date(Date.UTC(2026, 0, 31, 23, 30, 5));
  setTimezone(3);
  const shown = toDisplayTime(instant);
  expect(shown).toEqual({ year: 2026, month: 2, day: 1, hour: 2, minute: 30, second: 5 });
  expect(fromDisplayTime(shown)).toEqual(instant);
  setTimezone(undefined);
  expect(toDisplayTime(new Date()).hour).toBe(new Date().getHours());
});
