import { expect, test } from 'vitest';
import { CloudObject } from '../core/objects/cloudObject';
import type { Services } from '../ui/services';
import { createProgramme } from './createProgramme';

const wording = { added: 'added', onItsWay: 'on its way', noRoom: 'no room' };
const house = new CloudObject({ id: 7000, type: 0x1001006 });

test.each([
  [0, 'added'],
  [0x20005, 'added'],
  [0x30004, 'no room'],
  [0x20001, 'app.commandTimeout'],
  [0x20002, 'app.commandWrongPassword'],
  [0x20003, 'app.commandNotFound'],
  [0x20004, 'app.commandDiscarded'],
  [0x20006, 'app.commandSystemOffline'],
  [0x20007, 'app.commandSynchronizing'],
  [0x20008, 'app.commandNotRegistered'],
  [0x20009, 'app.commandFail'],
  [0x2000a, 'app.commandNeedBattery'],
  [0x30001, 'app.commandBusy'],
  [0x50010, 'app.commandRejected (app.commandCode)'],
  [undefined, 'app.commandNoResult'],
])('a controller’s answer %i to a new programme reads "%s"', async (code, title) => {
  const services = {
    app: { newCabinet: { version: 'v4' } },
    hub: { systemCommands: { createProgramme: async () => (code === undefined ? {} : { code }) } },
  } as unknown as Services;
  const isAdded = title === 'added';
  expect(await createProgramme(services, house, 0x2006000, wording)).toEqual({
    isAdded,
    notice: { title, tone: isAdded ? 'success' : 'error' },
  });
});
