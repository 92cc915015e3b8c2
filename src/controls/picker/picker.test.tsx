import { expect, test, vi } from 'vitest';
import { ann } from '../../../tests/device';
import { openHome } from '../../../tests/home';
import { namedRecord } from '../../core/model/old/records/objectRecord';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { press, step, texts, type } from '../../ui/navigation/testStage';
import { pickRecord, type RecordQuestion } from '../old/pickRecord';
import { pickSystem } from '../old/pickSystem';
import { type ObjectQuestion, pickObject } from './pickObject';

/** Reports the end of each list as visible. */
class Sight {
  constructor(private readonly tell: (entries: { isIntersecting: boolean }[]) => void) {}
  observe() {
    queueMicrotask(() => void step(() => this.tell([{ isIntersecting: true }])));
  }
  disconnect() {}
}

const otto = { email: 'otto@home.test', password: 'warm-house-2' };

async function signedIn(account = ann) {
  const home = await openHome(account);
  vi.stubGlobal('IntersectionObserver', Sight);
  /** Opens a picker; returns a spy that receives its answer. */
  const openPicker = async <T,>(open: () => Promise<T>) => {
    const answer = vi.fn<(value: T) => void>();
    await step(() => void open().then(answer));
    return answer;
  };
  return { ...home, openPicker };
}

/** A long list puts its rows into blocks. */
const rows = () => texts('section > div > :not([role=none]), section > div > [role=none] > *').length;
const search = (text: string) => type(document.querySelector('[data-testid="picker.search"]')!, text);

test('a long list of the old cabinet loads completely, below the first rows', async () => {
  const { cloud, navigator, openPicker } = await signedIn(otto);
  const home = cloud.accounts.find(({ email }) => email === 'otto@home.test')!.oldHome;
  for (let id = 5001; id <= 5045; id++) home.put(id, 1889, `Sensor ${id}`, 3012);
  const question: RecordQuestion = {
    list: 'list',
    params: { object_type: 1889 },
    topRecords: [namedRecord('Built-in sensor')],
    clearLabel: 'No sensor',
  };
  const open = () => openPicker(() => pickRecord(navigator, question));

  let answer = await open();
  await expect.poll(rows).toBe(46);
  expect(texts('section > div > *')[0]).toContain('Built-in sensor');
  await search('SENSOR 5044');
  expect(rows()).toBe(2);
  await press('object.5044');
  expect(answer.mock.lastCall![0]!.map(({ name }) => name)).toEqual(['Sensor 5044']);

  const markedRows = () =>
    [...document.querySelectorAll<HTMLElement>('[aria-pressed=true]')].map((row) => row.dataset.testid);
  question.chosen = [parseObjectRecord({ id: 5045, name: 'Sensor 5045' })];
  answer = await open();
  await expect.poll(rows).toBe(46);
  expect([texts('section > div > *')[1], markedRows()]).toEqual([
    expect.stringContaining('Sensor 5045'),
    ['object.5045'],
  ]);
  await step(() => navigator.back());
  question.chosen = [namedRecord('Built-in sensor')];
  answer = await open();
  expect(markedRows()).toEqual(['object.-1']);
  await step(() => navigator.back());
  expect(answer).toHaveBeenLastCalledWith(undefined);
  answer = await open();
  await press('No sensor');
  expect(answer).toHaveBeenLastCalledWith([]);

  question.hasSave = true;
  answer = await open();
  await press('object.5001');
  await press('object.5002');
  expect(answer).not.toHaveBeenCalled();
  await press('picker.save');
  expect(answer.mock.lastCall![0]!.map(({ name }) => name)).toEqual(['Sensor 5002']);
});

test('devices of several controllers of the old cabinet name their controller', async () => {
  const { cloud, navigator, openPicker } = await signedIn(otto);
  const { oldHome } = cloud.account(otto.email, 'old')!;
  const put = (id: number, system: number, name: string) =>
    oldHome.put(id, 1889, 'Hall', system, { system_name: name, system_ident: `VR${system}` });
  put(5001, 3012, 'House');
  const open = () => openPicker(() => pickRecord(navigator, { list: 'list', params: { object_type: 1889 } }));
  await open();
  await expect.poll(rows).toBe(1);
  expect(document.querySelector('section')!.textContent).not.toContain('House');
  await step(() => navigator.back());
  put(5002, 3013, 'House');
  await open();
  await expect.poll(rows).toBe(2);
  for (const [at, number] of ['VR3012', 'VR3013'].entries())
    expect(texts('section > div > *')[at]).toContain(`Hall · House ${number}`);
});

test('the user returns to the choice of a controller if the next step resolves to nothing', async () => {
  const { cloud, navigator, openPicker } = await signedIn(otto);
  const { oldHome } = cloud.account('otto@home.test', 'old')!;
  oldHome.put(3014, 14727, 'No controller', 3014);
  oldHome.set(3014, 'cloud_type', 14724);
  const next = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValueOnce('done');
  const answer = await openPicker(() => pickSystem(navigator, next));
  await expect.poll(rows).toBe(2);
  await press('system.3013');
  expect(answer).not.toHaveBeenCalled();
  await press('system.3012');
  expect(next.mock.lastCall![0].name).toBe('Cottage');
  expect(answer).toHaveBeenLastCalledWith('done');
});

test.each<[string, ObjectQuestion]>([
  ['a device', { kind: 'devices' }],
  ['a controller', { kind: 'devices', accepts: ({ isSystem }) => isSystem }],
  ['a programme', { kind: 'programs' }],
])('without a controller, a user who wants to choose %s is told to add one first', async (_, question) => {
  const { cloud, navigator, openPicker } = await signedIn(ann);
  cloud.account(ann.email, 'new')!.home.objects.clear();
  await openPicker(() => pickObject(navigator, question));
  await expect.poll(() => document.body.textContent).toContain('First add a controller under “Devices”.');
});

test('if all controllers of the old cabinet are hidden, the user is told why none is offered', async () => {
  const { cloud, navigator, openPicker } = await signedIn(otto);
  const { oldHome } = cloud.account(otto.email, 'old')!;
  for (const id of [3012, 3013]) oldHome.set(id, 'is_hidden', true);
  await openPicker(() => pickSystem(navigator, async () => undefined));
  await expect.poll(() => document.body.textContent).toContain('without hidden ones');
});

test('objects can be limited to a controller, and a refused save keeps the choice', async () => {
  const { cloud, navigator, openPicker } = await signedIn();
  cloud.accounts[0]!.home.set(518, 'connection', { port: 9, address: 4 });
  const save = vi.fn().mockRejectedValueOnce(new Error('No room')).mockResolvedValueOnce(undefined);
  const question = {
    isMultiple: true,
    offersAll: true,
    save,
    accepts: ({ isSystem }: { isSystem: boolean }) => !isSystem,
  };
  let answer = await openPicker(() => pickObject(navigator, question));
  await press('picker.category.all');
  expect(answer).toHaveBeenLastCalledWith([]);

  answer = await openPicker(() => pickObject(navigator, question));
  await press('picker.category.device');
  await expect.poll(rows).toBeGreaterThan(5);
  await search('w4');
  expect(texts('section label')).toEqual([expect.stringContaining('Bedroom')]);
  await search('');
  await press('light.systems.trigger');
  await step(() => document.querySelector<HTMLElement>('[data-testid="light.systems.97"]')!.click());
  expect(texts('section label').length).toBe(2);
  await step(() => [...document.querySelectorAll('label')].find((line) => line.textContent.includes('Beds'))!.click());
  await press('picker.save');
  expect(texts('[role=alert]')).toEqual(['No room']);
  await press('Retry');
  expect(answer.mock.lastCall![0]!.map(({ id }) => id)).toEqual([91]);
  expect(save).toHaveBeenCalledTimes(2);
});
