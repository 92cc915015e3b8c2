import { expect, test } from 'vitest';
import catalogText from '../../../../assets/schema/catalog.json?raw';
import { isRemovable } from '../../model/removable';
import { typeCode } from '../../model/typeCode';
import { CloudObject } from '../../objects/cloudObject';
import { runCatalog } from '../catalog';
import { parseCatalog } from '../parseCatalog';
import { serviceActionsOf } from './service';

test('devices of the built-in catalog offer to be deleted only if they are removable', () => {
  const catalog = parseCatalog(catalogText);
  runCatalog(catalog);
  const devices = [...catalog.types].filter(([type]) => typeCode(type).kind === 1);
  const offers = (port: number) =>
    devices
      .map(([type, entry]) => ({ object: new CloudObject({ id: 5, type, connection: { port } }), entry }))
      .filter(({ object }) => serviceActionsOf(object).some(({ id }) => id === 'delete-device'))
      .map(({ object, entry }) => isRemovable(object, entry));
  expect(offers(10).length).toBeGreaterThan(20);
  expect(offers(1)).not.toContain(false);
});
