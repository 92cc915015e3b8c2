import { expect, test } from 'vitest';
import { isSerial, serialIn } from './serial';

test.each([
  ['qc41-0234-5678', true, 'QC41-0234-5678'],
  ['QC4102345678', true, 'QC41-0234-5678'],
  ['qc41 0234 5678\n', true, 'QC41-0234-5678'],
  ['https://qelvo.test/device/QC41-0234-5678?lang=ru', true, 'QC41-0234-5678'],
  ['S/N: 861234567890123', true, '861234567890123'],
  ['SN QR10-0099-7K2M; HW 2.1', false, 'QR10-0099-7K2M'],
])('finds the serial number in %j', (code, isSystem, serial) => {
  expect(serialIn(code, isSystem)).toBe(serial);
  expect(isSerial(serial, isSystem)).toBe(true);
});

test.each([
  ['https://example.test/menu', false],
  ['WIFI:S:Home;P:warmcat12345;;', true],
  ['861234567890123', false],
])('finds no valid serial number in %j', (code, isSystem) => {
  expect(serialIn(code, isSystem)).toBe('');
});
