import { beforeAll, expect, test, vi } from 'vitest';
import { TimeoutFailure } from '../../../../core/api/errors';
import { openTestObject } from '../../../../core/catalog/binding/testObject';
import type { JsonMap } from '../../../../core/json/json';
import { CloudObject } from '../../../../core/objects/cloudObject';
import { SystemCommands } from '../../../../core/objects/systemCommand';
import { loadTexts } from '../../../../core/texts/translate';
import { memoryPlatform } from '../../../../platform/memoryPlatform';
import type { Services } from '../../../../ui/services';
import { addCircuit } from './addCircuit';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

/** Adds a mixing circuit. Returns the notice, the number of questions, and the commands. */
async function add(freeSlots: number, answer: () => Promise<JsonMap>, version = 'v4', turn = { isOver: false }) {
  const { object, notices } = openTestObject({}, { type: 0x2006001, system_id: 7 });
  const system = new CloudObject({ id: 7, type: 0x1001001, dashboard: { memory: { heating: freeSlots } } });
  object.relatedObjects = [object, system];
  const sheet = vi.fn(async () => 0x2009000);
  const createProgramme = vi.spyOn(SystemCommands.prototype, 'createProgramme').mockReset().mockImplementation(answer);
  const services = { app: { notices, newCabinet: { version } }, hub: {} };
  await addCircuit({ ...services, navigator: { sheet } } as unknown as Services, object, turn);
  return {
    noticeTitle: notices.current?.title,
    questionCount: sheet.mock.calls.length,
    sent: createProgramme.mock.calls,
  };
}

test.each<[noticeTitle: string | undefined, answer: () => Promise<JsonMap>, version?: string]>([
  ['app.circuitAdded', async () => ({ code: 0 })],
  ['app.circuitAdded', async () => ({ code: 0x20005 })],
  ['app.commandBusy', async () => ({ code: 0x30001 })],
  ['app.commandRejected (app.commandCode)', async () => ({ code: 0x50010 })],
  ['app.commandNoResult', async () => ({})],
  ['modules.addObject.circuitSuccess', async () => ({}), 'v3'],
  ['app.commandNoResult', () => Promise.reject(new TimeoutFailure(5))],
  // The app was away meanwhile.
  [undefined, () => Promise.reject(Object.assign(new TimeoutFailure(5), { whenActive: async () => {} }))],
])('a new circuit: %s', async (noticeTitle, answer, version) => {
  const result = await add(1, answer, version);
  expect(result).toEqual({ noticeTitle, questionCount: 1, sent: [[expect.objectContaining({ id: 5 }), 0x2009000]] });
});

test('a controller without free slots is reported at once, and nothing is sent after the page was left', async () => {
  const answer = async () => ({ code: 0 });
  expect(await add(0, answer)).toEqual({ noticeTitle: 'app.circuitNoSlots', questionCount: 0, sent: [] });
  expect(await add(1, answer, 'v4', { isOver: true })).toEqual({ noticeTitle: undefined, questionCount: 1, sent: [] });
});

test('a user who has left the page is notified only of a failure', async () => {
  const addAndLeave = (answer: () => Promise<JsonMap>) => {
    const turn = { isOver: false };
    return add(1, () => ((turn.isOver = true), answer()), 'v4', turn);
  };
  expect(await addAndLeave(async () => ({ code: 0 }))).toMatchObject({ noticeTitle: undefined });
  expect(await addAndLeave(async () => ({ code: 0x30001 }))).toMatchObject({ noticeTitle: 'app.commandBusy' });
});
