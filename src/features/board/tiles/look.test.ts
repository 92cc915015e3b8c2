import { expect, test } from 'vitest';
import catalogFile from '../../../../assets/schema/catalog.json?raw';
import { runCatalog } from '../../../core/catalog/catalog';
import { parseCatalog } from '../../../core/catalog/parseCatalog';
import { CloudObject } from '../../../core/objects/cloudObject';
import { tileTone } from './look';

test.each([
  ['a sensor without data', 0x100c001, undefined, 'neutral'],
  ['a sensor out of reach', 0x100c001, 0, 'offline'],
  ['a sensor that is well', 0x100c001, 7, 'normal'],
  ['a sensor in alarm', 0x100c001, 8, 'alarm'],
  ['a relay that is on', 0x1014001, 5, 'on'],
  ['a relay that is off', 0x1014001, 6, 'off'],
  ['a meter that is well', 0x1018001, 7, 'neutral'],
  ['a boiler that heats', 0x1024001, 26, 'on'],
  ['a guard on duty', 0x2002001, 53, 'normal'],
])('%s sets the tone', (_, type, status, tone) => {
  runCatalog(parseCatalog(catalogFile));
  expect(tileTone(new CloudObject({ id: 1, type, state: status === undefined ? {} : { status } }))).toBe(tone);
});
