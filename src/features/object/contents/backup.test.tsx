import { observable } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import catalogFile from '../../../../assets/schema/catalog.json?raw';
import { TimeoutFailure } from '../../../core/api/errors';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import { parseCatalog } from '../../../core/catalog/parseCatalog';
import { applyObjectEvent } from '../../../core/objects/objectEvents';
import { setCatalogTexts } from '../../../core/texts/catalogTexts';
import { loadTexts } from '../../../core/texts/translate';
import { memoryPlatform } from '../../../platform/memoryPlatform';
import { drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import Backup from './backup';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const Event = ({ close }: { close: () => void }) => <button onClick={close}>Seen</button>;

async function openBackups() {
  const { object, sent, finish, notices } = openTestObject({}, { type: 0x1001006, name: 'House' });
  setCatalogTexts(parseCatalog(catalogFile).texts);
  const storedBackups = [{ id: 42, name: 'Old.bin', created_at: 1_700_000_000 }];
  const newCabinet = {
    v3Call: vi.fn(async (_: string, method: string) => (method === 'GET' ? { backups: [...storedBackups] } : {})),
    upload: vi.fn(),
  };
  const file = { current: new File(['x'], 's.txt') };
  const platform = { pickFile: async () => file.current };
  const navigator = await drawNavigator({ newCabinet, platform, notices }, undefined, {
    fileRestores: observable.map(),
  });
  const open = () => step(() => void navigator.push(Backup, { object, tab: { id: 'backup', title: '' } }));
  await open();
  return { object, sent, finish, notices, storedBackups, newCabinet, file, navigator, open };
}

const isOff = (id: string) => document.querySelector<HTMLButtonElement>(`[data-testid="${id}"]`)!.disabled;

test('a new backup shows its progress, and is then listed', async () => {
  const { object, sent, finish, notices, storedBackups } = await openBackups();
  await press('service.create');
  await press('backup.confirm');
  expect(sent).toMatchObject([{ command: 14, data: {} }]);
  const reportProcess = (type: string, process: object) =>
    step(() => applyObjectEvent(object, type, { processes: { p1: { object_id: 5, code: 0, ...process } } }));
  await reportProcess('update', { type: 8, data: { size: 4_000_000, ready: 1_000_000 } });
  const stage = () => texts('[data-testid="backup.progress"] ~ p');
  expect(stage()).toEqual(['The backup is going to the cloud: 1 of 4 MB']);

  storedBackups.push({ id: 43, name: 'New.bin', created_at: 1_800_000_000 });
  await reportProcess('delete', {});
  expect(stage()).toEqual(['The command was sent']);
  await step(() => finish(1, { code: 0x40002 }));
  expect(texts('[role=status] > p')).toEqual(['The backup was created']);
  await press('backup.close');
  expect([isOff('backup.restore.43'), notices.current]).toEqual([false, undefined]);
});

test('the user is told that a backup may have been created although the response was lost', async () => {
  const { object } = await openBackups();
  vi.spyOn(object, 'sendObjectCommand').mockRejectedValue(new TimeoutFailure(30_000));
  await press('service.create');
  await press('backup.confirm');
  expect(texts('[role=status] > p').join()).toMatch(/^Server did not respond.* it may be there already/);
});

test('a selected backup is restored to the controller', async () => {
  const { sent, finish } = await openBackups();
  await press('backup.restore.42');
  await press('backup.confirm');
  expect(sent).toMatchObject([{ command: 33, data: { id: 42 } }]);
  await step(() => finish(1));
  expect(texts('[role=status] > p')).toEqual(['The settings were restored']);
});

test('a list of backups that could not be loaded again stays, with a retry', async () => {
  const { finish, storedBackups, newCabinet } = await openBackups();
  await press('backup.restore.42');
  await press('backup.confirm');
  newCabinet.v3Call.mockRejectedValueOnce(new TimeoutFailure(30_000));
  await step(() => finish(1));
  await press('backup.close');
  storedBackups.push({ id: 43, name: 'New.bin', created_at: 1_800_000_000 });
  expect([isOff('backup.restore.42'), texts('[role=alert]').length]).toEqual([false, 1]);
  await press('Refresh');
  expect([isOff('backup.restore.43'), texts('[role=alert]')]).toEqual([false, []]);
});

test('a backup that another phone has deleted leaves the list once it could not be restored', async () => {
  const { finish, storedBackups } = await openBackups();
  storedBackups.pop();
  await press('backup.restore.42');
  await press('backup.confirm');
  await step(() => finish(1, { code: 0x20003 }));
  expect(texts('[role=status] > p')).toEqual(['Could not restore the settings']);
  expect(document.querySelector('[data-testid="backup.restore.42"]')).toBeNull();
});

test('the user is notified why a backup has failed while an event covers the page', async () => {
  const { finish, notices, navigator } = await openBackups();
  await press('service.create');
  await press('backup.confirm');
  await step(() => void navigator.push(Event, {}));
  await step(() => finish(1, { code: 0x30001 }));
  expect(notices.current?.title).toBe('The system is busy, try again later');
  await press('Seen');
  expect(texts('[role=status] > p')).toEqual(['Could not create the backup']);
  const outline = document.querySelector('[data-outline]:has([data-testid="service.create"])');
  expect(outline!.getAttribute('data-outline')).toBe('failed');
});

test.each(['arrives', 'is lost', 'arrives before an older list'])(
  'a deleted backup leaves the list if the response %s',
  async (fate) => {
    const { object, newCabinet, storedBackups } = await openBackups();
    let sendOldList = () => {};
    if (fate === 'is lost')
      newCabinet.v3Call.mockImplementationOnce(async () => {
        storedBackups.pop();
        throw new TimeoutFailure(30_000);
      });
    if (fate === 'arrives before an older list') {
      const oldList = { backups: [...storedBackups] };
      newCabinet.v3Call.mockReturnValueOnce(new Promise((resolve) => (sendOldList = () => resolve(oldList))));
      const process = { p1: { object_id: 5, code: 0, type: 8 } };
      for (const type of ['update', 'delete']) await step(() => applyObjectEvent(object, type, { processes: process }));
      storedBackups.pop();
    }
    await press('backup.delete.42');
    await press('backup.confirm');
    await press('backup.close');
    await step(sendOldList);
    expect(newCabinet.v3Call).toHaveBeenCalledWith('devices/5/backups/42', 'DELETE');
    expect(document.querySelector('[data-testid="backup.restore.42"]')).toBeNull();
  },
);

test('the progress of a file restore ends if the controller has finished while the app was away', async () => {
  const { object, newCabinet, file } = await openBackups();
  newCabinet.upload.mockResolvedValue({ bytes: new TextEncoder().encode('{"command_id":"c9"}') });
  file.current = new File(['x'], 's.bin');
  await press('backup.restoreFile');
  await press('backup.confirm');
  const isUnderWay = () => texts('[data-testid="backup.progress"]').length === 1;
  await step(() => applyObjectEvent(object, 'update', { commands: { c9: { object_id: 5 } } }));
  expect(isUnderWay()).toBe(true);
  await step(() => applyObjectEvent(object, 'create', { objects: { 5: object.ownJson }, commands: {}, processes: {} }));
  expect([isUnderWay(), texts('[role=status] > p')]).toEqual([false, []]);
});

test('only backup files are accepted, and only with full access', async () => {
  const { object, file } = await openBackups();
  await press('backup.restoreFile');
  expect(texts('[role=alert] > p')).toEqual(['A .bin file is expected']);
  file.current = new File([], 's.bin');
  await press('backup.restoreFile');
  expect(texts('[role=alert] > p')).toEqual(['The file is empty']);
  await press('backup.delete.42');
  expect(texts('[role=alert] > p')).toEqual([]);
  await press('backup.cancel');
  await step(() => object.applySnapshot({ access: { permission: 2 } }));
  const ids = ['service.create', 'backup.restoreFile', 'backup.restore.42', 'backup.delete.42', 'backup.download.42'];
  expect(ids.map(isOff)).toEqual([true, true, true, true, false]);
});

test('a user who leaves during an upload can start nothing else on returning, and is notified of a failure', async () => {
  const { object, newCabinet, file, notices, navigator, open } = await openBackups();
  let fail = (_error: Error) => {};
  newCabinet.upload.mockReturnValue(new Promise((_, failed) => (fail = failed)));
  file.current = new File(['x'], 's.bin');
  await press('backup.restoreFile');
  await press('backup.confirm');
  await press('decision.cancel');
  await step(() => navigator.back());
  await open();
  const areOff = () => ['service.create', 'backup.restoreFile', 'backup.restore.42'].map(isOff);
  expect([areOff(), notices.current]).toEqual([[true, true, true], undefined]);
  await step(() => fail(new TimeoutFailure(30_000)));
  expect([areOff(), notices.current?.tone]).toEqual([[false, false, false], 'error']);

  // Another client's restore, which hasn't started yet.
  const commands = { c9: { object_id: 5, type: 33 } };
  await step(() => applyObjectEvent(object, 'update', { commands }));
  expect(areOff()).toEqual([true, true, true]);
});
