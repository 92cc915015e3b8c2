import { runInAction } from 'mobx';
import { vi } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { makeClients } from '../api/testClients';
import type { JsonMap } from '../json/json';
import { Streams } from '../realtime/eventStream';
import { Live } from '../realtime/liveSession';
import { Lists } from './lists';

export type Version = 'v3' | 'v4';
export const versions: Version[] = ['v3', 'v4'];
const servers = { v3: buildSettings.firstServer, v4: buildSettings.newCabinet.production };

/** For tests: the lists of an account with so many further devices, on a server of either version. */
export function startLists(version: Version, deviceCount = 0) {
  const { cloud, ...clients } = makeClients('new', servers[version]);
  const { home } = cloud.accounts[0]!;
  const newDevice = (id: number, name = `Pump ${String(id).padStart(5, '0')}`): JsonMap => ({
    id,
    type: 0x1018001,
    name,
    system_id: 412,
    parent_id: 412,
    order: id,
    state: { status: 7, value: 1 },
  });
  for (let i = 0; i < deviceCount; i++) home.objects.set(9000 - i, newDevice(9000 - i));
  const streams = new Streams({ ...clients, http: httpOver(cloud.fetch) });
  const live = new Live({ streams, newCabinet: clients.newCabinet }, clients.access);
  const services = { live, newCabinet: clients.newCabinet, rules: { measuredObjects: () => [] } };
  const setActive = (isActive: boolean) => runInAction(() => (clients.lifecycle.isActive = isActive));
  return {
    cloud,
    home,
    newDevice,
    streams,
    live,
    services,
    lists: new Lists(streams, services),
    setActive,
    ...clients,
  };
}

export const settle = (ms = 10) => vi.advanceTimersByTimeAsync(ms);
