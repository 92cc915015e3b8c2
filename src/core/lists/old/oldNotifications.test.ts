import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import { SystemRecord } from '../../model/records/systems';
import { notifiedObject } from './oldNotifications';

const systems = [
  new SystemRecord({ id: 11, id_system: 5, name: 'Cottage' }),
  new SystemRecord({ id: 6, name: 'Flat' }),
];

test.each<[JsonMap, number | undefined]>([
  [{ data: { system_name: 'Cottage' } }, 5],
  [{ data: { system_name: 'Flat' } }, 6],
  [{ data: { system_name: 'Cottage', id_system: 7 } }, 7],
  [{ data: { system_name: 'Sold' } }, undefined],
  [{ data: {} }, undefined],
  [{ text: 'Leak' }, undefined],
])('the notification %j concerns an object of controller %s', (notification, systemId) => {
  expect(notifiedObject(notification, systems).systemId).toBe(systemId);
});
