import { expect, onTestFinished, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { ObjectList } from '../../core/lists/objectLists';
import { CloudObject } from '../../core/objects/cloudObject';
import { Marks } from '../../core/objects/marks';
import { memoryPreferences } from '../../platform/preferences';
import { Selection } from '../../ui/lists/selection';
import { drawNavigator, press, step, texts } from '../../ui/navigation/testStage';
import type { AccountList } from './accountList';
import ObjectBar from './ObjectBar';

test('a mark is removed if all objects have it, otherwise set for all; after an error the objects stay selected', async () => {
  const objects = [1, 2].map(
    (id) => new CloudObject({ id, type: 0x100c001, name: `Sensor ${id}`, favorite: id === 1 }),
  );
  const set = vi
    .spyOn(Marks.prototype, 'set')
    .mockImplementation(async (marked, mark, isOn) =>
      marked.forEach((object) => object.applySnapshot({ [mark]: isOn })),
    );
  onTestFinished(() => set.mockRestore());
  const selection = new Selection(() => objects);
  const list = { selection, dropMismatches: vi.fn() } as unknown as AccountList;
  const navigator = await drawNavigator({}, undefined, {});
  await step(() => void navigator.push(ObjectBar, { list }));
  for (const isOn of [true, false]) {
    await step(() => selection.toggleAll());
    await press('lists.batch.favorite');
    expect(set).toHaveBeenLastCalledWith(objects, 'favorite', isOn);
    expect(selection.isOn).toBe(false);
  }
  set.mockRejectedValueOnce(new Error('No rights'));
  await step(() => selection.toggleAll());
  await press('lists.batch.hidden');
  expect([texts('[role=alert]'), selection.items]).toEqual([['No rights'], objects]);
});

test('a selected object can be switched again once its controller is done, on a v3 server too', async () => {
  const preferences = memoryPreferences();
  await preferences.write('qelvo_setup_v1', JSON.stringify({ cloud_server_url: 'http://box.home.localhost:4180' }));
  const { hub, navigator } = await openHome(undefined, { preferences });
  const devices = new ObjectList(hub.lists.feeds, 'devices');
  await devices.refresh();
  const selection = new Selection(() => devices.items);
  selection.toggle(devices.items.find(({ id }) => id === 602)!);
  await step(() => void navigator.push(ObjectBar, { list: { selection } as unknown as AccountList }));
  const isPending = () => document.querySelector<HTMLElement>('[data-testid="object.602.power"]')!.dataset.pending;
  await press('object.602.power');
  expect(isPending()).toBe('true');
  await expect.poll(isPending).toBe(undefined);
});

test('sharing that ends late doesn’t deselect what the user has selected meanwhile', async () => {
  const { cloud, hub, navigator } = await openHome();
  const { home } = cloud.accounts[0]!;
  const [lights, sensor] = [602, 33].map((id) => new CloudObject(structuredClone(home.objects.get(id)!)));
  const selection = new Selection(() => [lights!, sensor!]);
  selection.begin(lights);
  await step(() => void navigator.push(ObjectBar, { list: { selection } as AccountList }));
  const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
  for (const added of [sensor!, undefined]) {
    await press('More');
    for (const id of ['lists.batch.share', 'access.recipient.501', 'access.permission.1']) {
      await expect.poll(() => find(id)).not.toBe(null);
      await step(() => find(id)!.click());
    }
    cloud.fail('POST sharing', { late: 100 });
    await press('access.permission.submit');
    await press('decision.cancel');
    if (added) await step(() => selection.toggle(added));
    await hub.sharing.settled;
    await expect.poll(() => selection.items.length).toBe(added ? 2 : 0);
  }
});

test('the user learns that a switch was refused even if the selection has ended', async () => {
  const { app, cloud, navigator } = await openHome();
  const { home } = cloud.accounts[0]!;
  const lights = new CloudObject(structuredClone(home.objects.get(602)!));
  const selection = new Selection(() => [lights]);
  selection.begin(lights);
  await step(() => void navigator.push(ObjectBar, { list: { selection } as AccountList }));
  home.disturb({ code: 0x20006 });
  await press('object.602.power');
  await step(() => selection.leave());
  await expect.poll(() => app.notices.current?.title).toBe('The system is offline');
});
