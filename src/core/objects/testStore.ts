import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { makeClients } from '../api/testClients';
import type { JsonMap } from '../json/json';
import { Notices } from '../notices';
import { Streams } from '../realtime/eventStream';
import { Live } from '../realtime/liveSession';
import { CloudObject } from './cloudObject';
import { ObjectStore } from './objectStore';
import type { TypeRules } from './storedObject';

export const plainRules: TypeRules = {
  mirrorOf: () => undefined,
  hasCircuits: () => false,
  outsideSensorPaths: () => [],
  readsChildren: () => false,
  references: () => [],
  measuredObjects: () => [],
};

/** For tests: a store over a stand-in cloud of its own, which also has a system, 7000, and these objects on it. */
export function makeStore(version: 'v3' | 'v4', objects: JsonMap[], rules: Partial<TypeRules> = {}) {
  const address = version === 'v3' ? buildSettings.firstServer : buildSettings.newCabinet.production;
  const { cloud, ...clients } = makeClients('new', address);
  const { home } = cloud.accounts[0]!;
  const system = { id: 7000, type: 0x1001006, system_id: 7000, state: { status: 3 }, settings: {} };
  const common = { system_id: 7000, parent_id: 7000, access: { permission: 3 }, links: {}, state: { status: 7 } };
  for (const object of [system, ...objects.map((own) => ({ ...common, ...own }))]) home.add(structuredClone(object));

  const streams = new Streams({ ...clients, http: httpOver(cloud.fetch) });
  const live = new Live({ streams, newCabinet: clients.newCabinet }, clients.access);
  const notices = new Notices();
  const store = new ObjectStore({ ...clients, streams, live, notices, rules: { ...plainRules, ...rules } });
  /** As a page finds it in a list. */
  const listed = (id: number) => {
    const json = structuredClone(home.objects.get(id)!);
    delete json.settings;
    return new CloudObject(json);
  };
  const sent = () => cloud.calls.filter(({ path }) => path.endsWith('/command')).map(({ params }) => params);
  return { cloud, home, store, notices, listed, sent, ...clients };
}
