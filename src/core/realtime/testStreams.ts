import { runInAction } from 'mobx';
import { vi } from 'vitest';
import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { makeClients } from '../api/testClients';
import { Streams } from './eventStream';
import { LiveSessions } from './liveSession';

export type Version = 'v3' | 'v4';
export const versions: Version[] = ['v3', 'v4'];
const servers = { v3: 'http://box.home.localhost:4180', v4: buildSettings.newCabinet.production };

/** For tests: the streams of an account on a server of either version, over a new stand-in cloud. */
export function startStreams(version: Version) {
  const { cloud, lifecycle, ...clients } = makeClients('new', servers[version]);
  const { access, newCabinet } = clients;
  const streams = new Streams({ ...clients, lifecycle, http: httpOver(cloud.fetch) });
  const live = new LiveSessions({ streams, newCabinet }, access);
  const setActive = (isActive: boolean) => runInAction(() => (lifecycle.isActive = isActive));
  return { ...clients, cloud, home: cloud.accounts[0]!.home, streams, live, setActive };
}

export const settle = (ms = 10) => vi.advanceTimersByTimeAsync(ms);
