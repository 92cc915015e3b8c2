import type { JsonMap } from '../json/json';
import { Notices } from '../notices';
import { startStreams, type Version } from '../realtime/testStreams';
import { CloudObject } from './cloudObject';
import { ObjectStore } from './objectStore';
import type { TypeRules } from './storedObject';

export const plainRules: TypeRules = {
  mirrorOf: () => undefined,
  hasCircuits: () => false,
  outsideSensorPaths: () => [],
  readsChildren: () => false,
  settingMembers: () => [],
  references: () => [],
  measuredObjects: () => [],
  serviceKeys: () => [],
};

/** A store for tests, over a stand-in cloud of its own. The given objects are added to the home, in system 7000. */
export function makeStore(version: Version, objects: JsonMap[] = [], rules: Partial<TypeRules> = {}) {
  const services = startStreams(version);
  const { cloud, home } = services;
  const system = { id: 7000, type: 0x1001006, system_id: 7000, state: { status: 3 }, settings: {} };
  const common = { system_id: 7000, parent_id: 7000, access: { permission: 3 }, links: {}, state: { status: 7 } };
  if (objects.length) home.add(system);
  for (const object of objects) home.add(structuredClone({ ...common, ...object }));

  const notices = new Notices();
  const store = new ObjectStore({ ...services, notices, rules: { ...plainRules, ...rules } });
  /** An object as a list gives it to a page: without settings. */
  const listed = (id: number) => {
    const json = structuredClone(home.objects.get(id)!);
    delete json.settings;
    return new CloudObject(json);
  };
  const sent = () => cloud.calls.filter(({ path }) => path.endsWith('/command')).map(({ params }) => params);
  return { ...services, store, notices, listed, sent };
}
