import { expect, test, vi } from 'vitest';
import type { App } from '../../core/app';
import { openTestObject } from '../../core/catalog/binding/testObject';
import type { Hub } from '../../core/hub';
import type { JsonMap } from '../../core/json/json';
import { feedsOf } from '../../core/lists/testLists';
import { SystemCommands } from '../../core/objects/systemCommand';
import { drawNavigator, press, step } from '../../ui/navigation/testStage';
import { addProgramme } from './addProgramme';

const schedule = 0x2003000;

test('a controller whose firmware is too old for heating with several circuits isn’t offered it', async () => {
  const severalCircuits = 0x2006001;
  const offeredBy = async (info_vermain?: string) => {
    const json = { type: 0x1001006, name: 'House', info: { info_vermain: info_vermain ?? null } };
    const { object: system } = openTestObject({ programs: [schedule, severalCircuits] }, json);
    const app = {} as App;
    const hub = { lists: { feeds: feedsOf([system]) } } as unknown as Hub;
    const navigator = await drawNavigator(app, undefined, hub);
    await step(() => void addProgramme({ app, hub, navigator }, () => true));
    await expect.poll(() => document.querySelector(`[data-testid="add.programme.${schedule}"]`)).not.toBeNull();
    return document.querySelector(`[data-testid="add.programme.${severalCircuits}"]`) !== null;
  };
  expect([await offeredBy('Dec 1 2022'), await offeredBy('Dec  2 2022'), await offeredBy()]).toEqual([
    false,
    true,
    true,
  ]);
});

test.each([
  [{ code: 0 }, undefined, 1],
  [{ code: 0x30001 }, 'error', 0],
])('a user leaves while a programme is being created, and the controller answers %j', async (answer, tone, reloads) => {
  const config = { programs: [schedule] };
  const { object: system, notices } = openTestObject(config, { type: 0x1001006, name: 'House' });
  let tell: (answer: JsonMap) => void = () => {};
  vi.spyOn(SystemCommands.prototype, 'createProgramme').mockReturnValue(new Promise((resolve) => (tell = resolve)));
  const reloadOpened = vi.fn();
  const app = { notices, newCabinet: { version: 'v4' } } as unknown as App;
  const hub = { lists: { feeds: feedsOf([system]), reloadOpened } } as unknown as Hub;
  const navigator = await drawNavigator(app, undefined, hub);
  await step(() => void addProgramme({ app, hub, navigator }, () => true));
  await press(`add.programme.${schedule}`);
  await step(() => navigator.back());
  await step(() => tell(answer));
  expect([notices.current?.tone, reloadOpened.mock.calls.length]).toEqual([tone, reloads]);
});

test('a user who has left while the controllers were loading is asked nothing', async () => {
  const { object: system } = openTestObject({ programs: [schedule] }, { type: 0x1001006, name: 'House' });
  const app = {} as App;
  const hub = { lists: { feeds: feedsOf([system]) } } as unknown as Hub;
  const navigator = await drawNavigator(app, undefined, hub);
  expect(await addProgramme({ app, hub, navigator }, () => false)).toBe(false);
});
