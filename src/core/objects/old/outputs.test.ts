import { expect, test } from 'vitest';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { type ObjectServices, ObjectStore } from '../objectStore';
import { holderOf } from './objectHolder';
import { outputState, switchOutput } from './outputs';

const relay = 7041;
const socket = 6944;

test.each([
  [relay, 30, 31],
  [socket, 3, 4],
])('an output of the kind %i is off with %i and on with %i, as its controller reports it', async (kind, off, on) => {
  const clients = makeClients('old');
  const notices = new Notices();
  const store = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const json: JsonMap = { id: 3101, id_system: 3012, cloud_type: kind, connection: 1, state: { state: { val: off } } };
  const holder = holderOf(store, parseObjectRecord(json));
  const seen = () => [outputState(holder.record), holder.valueAt('state.state.val')];
  expect(seen()).toEqual(['off', off]);
  switchOutput(holder, true, notices);
  expect(seen()).toEqual(['on', on]);
  switchOutput(holder, false, notices);
  expect(seen()).toEqual(['off', off]);
  await expect.poll(() => clients.cloud.calls.map(({ params }) => params.state)).toEqual([true, false]);
});
