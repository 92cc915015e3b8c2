import { observable } from 'mobx';
import { expect, onTestFinished } from 'vitest';
import { createCloud } from '../../../cloud/createCloud';
import { buildSettings } from '../../platform/buildSettings';
import { httpOver } from '../../platform/http';
import { OperationLog } from '../log/operationLog';
import type { Notice } from '../notices';
import { Access, type Connection } from './access';
import { Foreground } from './foreground';
import { NewCabinetClient } from './newCabinet';
import { OldCabinetClient } from './oldCabinet';
import { Transport } from './transport';

/**
 * For tests: both clients over a new stand-in cloud, signed in to one cabinet. A call that the cloud doesn't support
 * fails the test.
 * @param fixtures the files of "cloud/fixtures" that fill its homes
 */
export function makeClients(cabinet: Connection['cabinet'], address?: string, fixtures: readonly string[] = []) {
  const cloud = createCloud(fixtures);
  onTestFinished(() => expect(cloud.missed).toEqual([]));
  const access = new Access();
  const server = cabinet === 'new' ? buildSettings.newCabinet : buildSettings.oldCabinet;
  access.switchTo({ cabinet, address: address ?? server.production, token: cloud.signIn('ann@home.test', cabinet) });

  /** The clients' reports. */
  const told = { notices: [] as Notice[], refusedTokens: 0, moved: [] as unknown[], events: [] as string[] };
  const reports = {
    notice: (notice: Notice) => void told.notices.push(notice),
    tokenRefused: () => void told.refusedTokens++,
    accountMoved: (answer: unknown) => void told.moved.push(answer),
  };
  const lifecycle = observable({ isActive: true });
  const operations = new OperationLog();
  const transport = new Transport(httpOver(cloud.fetch), access, operations);
  const foreground = new Foreground(lifecycle);
  const newCabinet = new NewCabinetClient(access, transport, foreground, reports);
  const oldCabinet = new OldCabinetClient(access, transport, foreground, reports, (text) => told.events.push(text));
  return { cloud, access, told, operations, lifecycle, foreground, newCabinet, oldCabinet };
}
