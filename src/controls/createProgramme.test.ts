import { expect, test, vi } from 'vitest';
import type { JsonMap } from '../core/json/json';
import { CloudObject } from '../core/objects/cloudObject';
import { SystemCommands } from '../core/objects/systemCommand';
import type { Services } from '../ui/services';
import { createProgramme } from './createProgramme';

const wording = { added: 'added', onItsWay: 'on its way', noRoom: 'no room' };
const house = new CloudObject({ id: 7000, type: 0x1001006 });

/** Creates a programme on a server of this version, which gives this answer. */
function create(version: 'v3' | 'v4', answer: JsonMap) {
  vi.spyOn(SystemCommands.prototype, 'createProgramme').mockResolvedValue(answer);
  const services = { app: { newCabinet: { version } }, hub: {} } as unknown as Services;
  return createProgramme(services, house, 0x2006000, wording);
}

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
  const isAdded = title === 'added';
  expect(await create('v4', code === undefined ? {} : { code })).toEqual({
    isAdded,
    notice: { title, tone: isAdded ? 'success' : 'error' },
  });
});

test('a v3 server does not report the result, so the programme is only on its way', async () => {
  expect(await create('v3', {})).toEqual({ isAdded: true, notice: { title: wording.onItsWay, tone: 'neutral' } });
});
