import type { JsonMap } from '../json/json';
import { startStreams, type Version } from '../realtime/testStreams';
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

/** For tests: the lists of an account with so many further devices, on a server of either version. */
export function startLists(version: Version, deviceCount = 0) {
  const { home, streams, ...others } = startStreams(version);
  for (let i = 0; i < deviceCount; i++) home.objects.set(9000 - i, newDevice(9000 - i));
  const services = { ...others, rules: { measuredObjects: () => [] } };
  return { ...others, home, streams, services, lists: new Lists(streams, services) };
}
