import { expect, test } from 'vitest';
import { makeClients } from '../api/testClients';
import type { JsonMap } from '../json/json';
import { SessionList, AccountSession } from './sessionList';

const answerWith = (sessions: unknown) => ({ body: JSON.stringify({ sessions }) });

test('shows this place first, and ends others', async () => {
  const { cloud, newCabinet, access } = makeClients('new');
  const list = new SessionList(newCabinet, access);
  const here = cloud.sessions.get(access.token)!.id;
  cloud.signIn('ann@home.test', 'new');
  cloud.fail('GET users/sessions', answerWith([{ id: 1 }, { id: '2' }, null, { id: 3, current: true }]));
  await list.reload();
  expect(list.sessions.map(({ id }) => id)).toEqual([3, 1]);

  await list.reload();
  const { length } = list.sessions;
  expect([list.sessions[0]!.id, list.canEndOthers]).toEqual([here, true]);
  expect([await list.end(list.sessions[1]), list.ended, list.sessions.length]).toEqual([true, 'one', length - 1]);
  cloud.fail('DELETE users/sessions', 'drop');
  expect([await list.end(), list.ended, list.sessions.length]).toEqual([false, undefined, length - 1]);
  const endedSession = list.sessions[1]!;
  await newCabinet.v3Call(`users/sessions/${endedSession.id}`, 'DELETE');
  cloud.fail('GET users/sessions', 'drop');
  expect([await list.end(endedSession), list.sessions.length]).toEqual([false, length - 1]);
  expect([await list.end(endedSession), list.sessions.length]).toEqual([false, length - 2]);
  expect([await list.end(), list.ended, list.canEndOthers]).toEqual([true, 'others', false]);
  expect([...cloud.sessions.keys()]).toEqual([access.token]);

  cloud.fail('GET users/sessions', answerWith({}));
  await list.reload();
  expect([String(list.loading.error), list.sessions]).toEqual(['FormatFailure: Missing sessions', []]);
  access.switchTo({ token: 'another' });
  expect([list.isValid, await list.end()]).toEqual([false, false]);
});

test.each<[JsonMap, Partial<AccountSession>]>([
  [{ user_agent: 'Firefox' }, { name: '', device: 'computer', technician: undefined }],
  [
    { user_agent: { device_type: 'MOBILE', browser: ' ', user_agent: 'okhttp/4' } },
    { name: 'okhttp/4', device: 'phone' },
  ],
  [
    { actor: { actor_type: 'technician', second_name: 'Orlov', phone: '+7 900-00', email: 'p@home.test' } },
    { technician: 'Orlov · +7\u00a0900\u201100 · p@home.test' },
  ],
])('reads %j', (json, facts) => {
  expect(new AccountSession({ id: 1, ...json })).toMatchObject(facts);
});
