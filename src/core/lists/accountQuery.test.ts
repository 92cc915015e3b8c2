/*
 * Checks typed queries against six objects and compares the ids found, in the order of the object
 * list. Each query is parsed once, then every object is wrapped and asked whether it fits. The
 * catalog has to be loaded first, because family names are read from it while a query is parsed.
 */
import { beforeAll, expect, test } from 'vitest';
import catalogText from '../../../assets/schema/catalog.json?raw';
import { runCatalog } from '../catalog/catalog';
import { readCatalog } from '../catalog/parseCatalog';
import type { JsonMap } from '../json/json';
import { CloudObject } from '../objects/cloudObject';
import { searchable } from '../texts/searchText';
import { setTexts } from '../texts/translate';
import { parseAccountQuery } from './accountQuery';
import { SearchedObject } from './searchedObject';

const system = { id: 1, type: 0x1001006, name: 'Дача', state: { status: 3 } };
const objects = [
  system,
  { id: 2, type: 0x100c001, name: 'Спальня', state: { status: 7, value: 20 }, connection: { port: 1, address: 3 } },
  { id: 3, type: 0x1003001, name: 'Ванная', state: { status: 8 } },
  { id: 4, type: 0x1013001, name: 'Котёл', state: { status: 0 } },
  { id: 1234, type: 0x2002001, name: 'Ночь', state: { status: 33 } },
  { id: 6, type: 0x2003001, name: 'Полив 12', state: { status: 53 } },
].map((json: JsonMap) => new CloudObject({ system_id: 1, ...json }));

beforeAll(() => {
  setTexts('ru', {});
  runCatalog(readCatalog(catalogText));
});

const search = (text: string) => {
  const query = parseAccountQuery(text);
  const found = objects.filter((object) => new SearchedObject(object, () => objects[0], searchable).fits(query));
  return found.map(({ id }) => id);
};

// "rjntk" is "котел" typed with a Latin keyboard layout. "12" finds the name "Полив 12" but not
// object 1234, so part of an id is not enough. Signs alone find nothing, just like an empty text.
test.each([
  ['', []],
  ['rjntk', [4]],
  ['нет связи', [4]],
  ['тревога', [3]],
  ['датчик температуры', [2]],
  ['температура дача', [2]],
  ['rele', [4]],
  ['устройства', [1, 2, 3, 4]],
  ['programs', [1234, 6]],
  ['#1234', [1234]],
  ['12', [6]],
  ['полив - 12', [6]],
  [' — + ', []],
  ['д3', [2]],
  ['не на охране', [1234]],
  ['на охране', []],
])('"%s" finds %j', (text, ids) => {
  expect(search(text)).toEqual(ids);
});
