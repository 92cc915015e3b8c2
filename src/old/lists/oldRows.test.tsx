import { expect, test, vi } from 'vitest';
import { openHome } from '../../../tests/home';
import { StateName } from '../../controls/old/StateName';
import { makeClients } from '../../core/api/testClients';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { Notices } from '../../core/notices';
import { type ObjectServices, ObjectStore } from '../../core/objects/objectStore';
import { holderOf } from '../../core/objects/old/objectHolder';
import { AppContext, HubContext } from '../../ui/appContext';
import { AppNavigator } from '../../ui/navigation/navigator';
import { NavigatorContext } from '../../ui/navigation/page';
import { draw, press, step, texts, type } from '../../ui/navigation/testStage';
import TreePanel from '../home/TreePanel';
import { ListedRecord } from './ListedRecord';
import OldProgrammesPage from './OldProgrammesPage';

function makeStage(theme = { isDark: false }) {
  const clients = makeClients('old');
  const home = clients.cloud.account('ann@home.test', 'old')!.oldHome;
  const notices = new Notices();
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const hub = { objects } as unknown as Hub;
  const app = { ...clients, notices, settings: { current: {} }, theme } as unknown as App;
  const navigator = new AppNavigator();
  const show = (view: React.ReactNode) =>
    draw(
      <AppContext value={app}>
        <HubContext value={hub}>
          <NavigatorContext value={navigator}>{view}</NavigatorContext>
        </HubContext>
      </AppContext>,
    );
  return { home, objects, show, navigator };
}

test('marking a reference as a favourite marks the programme that it refers to, and a second tap can’t open the row', async () => {
  const { home, objects, show, navigator } = makeStage();
  home.put(4102, 28502, 'Scenes', 3012, { local_id: 0x5000007, 'lk.favorite': 0 });
  home.unlist(4102);
  const json = { cloud_type: 28501, name: 'Scenes', id_system: 3012, local_id: 0x1000007 };
  await show(
    <ListedRecord holder={holderOf(objects, parseObjectRecord(json))} siblings={[]} controllers={new Map()} />,
  );
  const id = `object.3012.${0x1000007}.favorite`;
  await expect.poll(() => texts(`[data-testid="${id}"]`).length).toBe(1);
  // The button comes before the row, so its group tells screen readers what it marks.
  expect(document.querySelector(`[data-testid="${id}"]`)!.closest('[role=group]')!.getAttribute('aria-label')).toBe(
    'Scenes',
  );
  await press(id);
  expect(navigator.contentChanges).toBe(1);
  await expect.poll(() => home.get(4102)).toMatchObject({ lk: { favorite: 1 } });
  await expect.poll(() => document.querySelector('[data-favorite]')).not.toBeNull();
});

test('a hidden controller is in the panel of all controllers, where it can be opened and found', async () => {
  const { home, show } = makeStage();
  home.set(3013, 'is_hidden', true);
  const close = vi.fn<Parameters<typeof TreePanel>[0]['close']>();
  await show(<TreePanel hasSearch close={close} />);
  await expect.poll(() => document.querySelector('[data-testid="object.3013"]')).not.toBeNull();
  await press('object.3013');
  expect(close.mock.calls.map(([record]) => record?.name)).toEqual(['Workshop']);

  const list = document.querySelector('[data-testid="panel.search"]')!.closest('search')!
    .parentElement!.nextElementSibling!;
  list.scrollTop = 500;
  await type(document.querySelector<HTMLInputElement>('[data-testid="panel.search"]')!, 'work');
  expect(list.scrollTop).toBe(0);
});

test.each([
  ['Normal', 5, false, '#33792F'],
  ['No connection', 255, false, '#6A6A6A'],
  ['Normal', 5, true, '#0bc40b'],
  ['No connection', 255, true, '#b6b6b7'],
])('the state "%s" (%i) has a readable colour (dark: %s)', async (name, state, isDark, colour) => {
  const { show } = makeStage({ isDark });
  const record = parseObjectRecord({ cloud_type: 385, lk: { state_name: name }, state: { state: { val: state } } });
  await show(<StateName record={record} />);
  expect(document.querySelector('span')?.style.color).toBe(colour);
});

test.each([
  [true, 'No programs yet'],
  [false, 'Add a controller, and its devices and programs will appear in the lists.'],
])('an empty list of programmes offers to add a controller (has one: %s)', async (has, title) => {
  const { cloud, navigator } = await openHome({ email: 'otto@home.test', password: 'warm-house-2' });
  const home = cloud.account('otto@home.test', 'old')!.oldHome;
  home.clear();
  if (has) home.put(3014, 14727, 'Barn', 3014);
  await step(() => void navigator.push(OldProgrammesPage, {}));
  await expect.poll(() => texts('h2')).toEqual([title]);
  expect(texts('[data-testid="lists.empty.addSystem"]')).toHaveLength(1);
});

test('a list that is sorted or filtered anew is shown from its top', async () => {
  const { navigator } = await openHome({ email: 'otto@home.test', password: 'warm-house-2' });
  await step(() => void navigator.push(OldProgrammesPage, {}));
  await expect.poll(() => texts('[data-testid="object.3201"]')).toHaveLength(1);
  const list = document.querySelector('[data-testid="object.3201"]')!.closest('main')!;
  list.scrollTop = 500;
  await press('lists.sort');
  await expect.poll(() => texts('[role=dialog] label')).toHaveLength(1);
  expect(list.scrollTop).toBe(500);
  await step(() => document.querySelector<HTMLElement>('[role=dialog] input')!.click());
  expect(list.scrollTop).toBe(0);

  await step(() => navigator.back());
  list.scrollTop = 500;
  await press('lists.system.3012');
  expect(list.scrollTop).toBe(0);
});
