import { expect, test } from 'vitest';
import { setTexts } from '../../../core/texts/translate';
import { parseSimBalance, writeMoney } from './simBalance';

test.each([
  ['Баланс: 123,45 р.', 123.45],
  ['Ваш баланс минус 50 руб', -50],
  ['Balance -12.30 RUB', -12.3],
  ['Минус: 5', -5],
  ['Номер -7, на счёте 300 ₽', 300],
  ['10-20 р.', 20],
  ['1,234 р.', 234],
  ['Баланс: -1 234,56 р.', -1234.56],
  ['Баланс на 12.05 150 р.', 150],
  ['Минус 0 р.', 0],
  ['Баланс 100', undefined],
  [100, undefined],
])('the balance in "%s" is %s', (message, balance) => {
  expect(parseSimBalance(message)).toBe(balance);
});

test.each([
  [-50, '-50,00', '-50.00'],
  [12345.67, '12\u00a0346', '12,346'],
  [999.999, '1\u00a0000,00', '1,000.00'],
  [1234567, '1\u00a0234\u00a0567', '1,234,567'],
])('%d is written %s, in English %s', (value, russian, english) => {
  setTexts('ru', {});
  expect(writeMoney(value)).toBe(russian);
  setTexts('en', {});
  expect(writeMoney(value)).toBe(english);
});
