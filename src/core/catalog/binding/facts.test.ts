import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import { setCatalogTexts } from '../../texts/catalogTexts';
import { connectionLabel, matchesSearch, serialNumber } from './facts';
import { openTestObject } from './testObject';

test.each<[JsonMap, string | undefined]>([
  [{ port: 1, address: 3, channel: 2 }, 'Д3.2'],
  [{ port: 9, address: 4 }, 'W4'],
  [{ port: 5, address: 1 }, 'АКБ'],
  [{ port: 5, address: 2 }, undefined],
  [{ port: 13, address: 1 }, undefined],
  [{ port: 12, address: 3 }, 'GSM/Wi-Fi'],
  [{ address: 3 }, undefined],
])('an object at %o is connected to %s', (connection, label) => {
  expect(connectionLabel(openTestObject({}, { connection }).object)).toBe(label);
});

test('a controller names the links that it uses', () => {
  const network = { wifi: { state: 0 }, gsm: { state: 0 } };
  const label = (priority: string | number) => {
    const { object } = openTestObject(
      {},
      { connection: { port: 12, address: 1 }, network, settings: { link: { priority } } },
    );
    setCatalogTexts(
      new Map([
        ['global.wifi', { ru: 'Wi-Fi' }],
        ['global.gsm', { ru: 'GSM' }],
      ]),
    );
    return connectionLabel(object);
  };
  expect([label(3), label(1), label('2')]).toEqual(['Wi-Fi, GSM', 'GSM', 'Wi-Fi']);
});

test.each<[string, JsonMap, string | undefined]>([
  ['A1-B2-7', { port: 9, address: 4, channel: 7 }, 'A1-B2'],
  ['A1-B2-7', { port: 9, address: 4, channel: 2 }, 'A1-B2-7'],
  ['QC40-000412', { port: 12, address: 3 }, 'QC40-000412'],
  ['A1', { port: 5, address: 1 }, undefined],
])('the serial number %s of an object at %o shows as %s', (serial_number, connection, shown) => {
  expect(serialNumber(openTestObject({}, { connection, serial_number }).object)).toBe(shown);
});

test('a search finds name, connection and serial number, with or without dashes', () => {
  const connection = { port: 9, address: 4 };
  const { object } = openTestObject({}, { name: 'Котельная', connection, serial_number: 'A1-B2' });
  expect(['', ' котел', 'w4', 'a1b', '1-b2'].map((text) => matchesSearch(object, text))).not.toContain(false);
  expect(matchesSearch(object, 'насос')).toBe(false);
});
