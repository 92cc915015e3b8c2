import { expect, test, vi } from 'vitest';
import type { JsonMap } from '../../json/json';
import { SystemRecord } from '../../model/old/records/systems';
import { InvitationList, notifiedObject } from './oldNotifications';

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

test('an answered invitation stays away if a list that was requested before arrives late', async () => {
  let invites = [1, 2].map((id_user) => ({ data: { id_user } }));
  const responses: (() => void)[] = [];
  const legacyRequest = async (path: string): Promise<JsonMap> => {
    const list = { invites };
    if (path.endsWith('friend_invites')) await new Promise<void>((resolve) => responses.push(resolve));
    else invites = invites.slice(1);
    return list;
  };
  const list = new InvitationList({ legacyRequest });
  void list.refresh();
  await list.answer(1, true);
  for (const respond of responses) respond();
  await vi.waitUntil(() => list.isLoaded);
  expect(list.items).toEqual(invites);
});
