import type { JsonMap } from '../json/json';
import type { CloudObject } from '../objects/cloudObject';
import { makeStore, plainRules } from '../objects/testStore';
import type { Version } from '../realtime/testStreams';
import { Feeds } from './feeds';
import { Lists } from './lists';

export const newDevice = (id: number, name = `Pump ${String(id).padStart(5, '0')}`): JsonMap => ({
  id,
  type: 0x1018001,
  name,
  system_id: 412,
  parent_id: 412,
  order: id,
  state: { status: 7, value: 1 },
});

/** For tests: the lists and objects of an account with this many additional devices, on a server of either version. */
export function startLists(version: Version, deviceCount = 0) {
  const account = makeStore(version);
  const { home, streams, live, newCabinet, foreground } = account;
  for (let i = 0; i < deviceCount; i++) home.objects.set(9000 - i, newDevice(9000 - i));
  const services = { live, newCabinet, rules: plainRules, foreground };
  return { ...account, feeds: new Feeds(streams, services), lists: new Lists(streams, services) };
}

/** For tests: feeds that deliver these objects. */
export const feedsOf = (objects: readonly CloudObject[]): Pick<Feeds, 'open'> => ({
  open: (_source, apply) => ({
    isLost: false,
    hash: undefined,
    load: async () => apply('create', { objects: Object.fromEntries(objects.map(({ id, ownJson }) => [id, ownJson])) }),
    open: async () => {},
    close() {},
  }),
});
