import { reaction } from 'mobx';
import { expect, onTestFinished, vi } from 'vitest';
import type { OldHome } from '../../../cloud/oldHome';
import { showRecord } from '../../controls/old/showRecord';
import { Billing } from '../../core/api/billing';
import { Removal } from '../../core/api/removal';
import { makeClients } from '../../core/api/testClients';
import type { App } from '../../core/app';
import { Charts } from '../../core/charts/charts';
import type { Hub } from '../../core/hub';
import type { JsonMap } from '../../core/json/json';
import { isKind } from '../../core/model/old/kinds';
import { parseObjectRecord } from '../../core/model/old/records/parse';
import { Notices } from '../../core/notices';
import { type ObjectServices, ObjectStore } from '../../core/objects/objectStore';
import { holderOf } from '../../core/objects/old/objectHolder';
import { httpOver } from '../../platform/http';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { AppContext, HubContext } from '../../ui/appContext';
import { AppNavigator, route, type NavigatorHost } from '../../ui/navigation/navigator';
import { NavigatorView } from '../../ui/navigation/NavigatorView';
import { draw, press, step, texts } from '../../ui/navigation/testStage';

const navigatorHost: NavigatorHost = {
  routes: (address) => route(address, () => null, {}),
  redirect: (address) => address,
  session: () => 1,
  address: { show: () => {} },
  back: { listen: () => () => {} },
  exit: () => {},
};

/**
 * For tests: opens the window of an old-cabinet object over a stand-in cloud of its own.
 * @param addObjects prepares the home, and returns the object's id
 */
export async function openWindow(addObjects: (home: OldHome) => number) {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  const clients = makeClients('old');
  const { cloud, access, newCabinet, oldCabinet } = clients;
  const home = cloud.account('ann@home.test', 'old')!.oldHome;
  const id = addObjects(home);

  const notices = new Notices();
  const noticeTitles: string[] = [];
  onTestFinished(
    reaction(
      () => notices.current,
      (notice) => notice && noticeTitles.push(notice.title),
    ),
  );
  const objects = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const isProgramme = (object: { json: object }) => isKind(object as { json: JsonMap }, 'programme');
  const removal = new Removal(access, newCabinet, oldCabinet, { isRemovable: () => false, isProgramme });
  const settings = { current: {} };
  const platform = memoryPlatform({ http: httpOver(cloud.fetch) });
  const app = { ...clients, platform, notices, settings, theme: { isDark: false } } as unknown as App;
  const charts = new Charts(clients as unknown as ConstructorParameters<typeof Charts>[0]);
  const sentInputs = new Map();
  const hub = { objects, removal, charts, billing: new Billing(oldCabinet), sentInputs } as unknown as Hub;
  const navigator = new AppNavigator();
  onTestFinished(navigator.connect(navigatorHost));
  await draw(
    <AppContext value={app}>
      <HubContext value={hub}>
        <NavigatorView navigator={navigator} />
      </HubContext>
    </AppContext>,
  );
  const record = parseObjectRecord(home.get(id)!);
  await step(() => void showRecord(navigator, record));
  await expect.poll(() => texts('h2').join()).toMatch(/General settings|Control/);
  /** Returns the requests made since the last call, without those that only fetch objects or the tariff. */
  const newRequests = () => cloud.calls.splice(0).filter(({ path }) => !/get_(object|billing)/.test(path));
  /** Returns the commands sent since the last call, each as the object's id and its parameters. */
  const newCommands = () =>
    newRequests().flatMap(({ path, params: { token, object_id, id_object, ...values } }) => {
      if (!path.includes('/task/')) return [];
      expect(token).toBeTypeOf('string');
      return [[object_id ?? id_object ?? 0, values]];
    });
  const { lifecycle } = clients;
  const holderAt = (other: number) => holderOf(objects, parseObjectRecord(home.get(other)!));
  /** Navigates to another address, as a tap on a push notification does. */
  const tapPush = () => step(() => navigator.go('/main'));
  return {
    app,
    hub,
    cloud,
    home,
    lifecycle,
    noticeTitles,
    newRequests,
    newCommands,
    navigator,
    tapPush,
    holderAt,
    holder: holderAt(id),
  };
}

export const isOn = (id: string) => document.querySelector<HTMLInputElement>(`[data-testid="${id}"] input`)!.checked;

/** Opens the options of a row and chooses the one with this text. */
export async function choose(row: string, option: string): Promise<void> {
  await press(row);
  const find = () =>
    [...document.querySelectorAll<HTMLElement>('[role=option]')].find((one) => one.textContent === option);
  await expect.poll(find).toBeDefined();
  await step(() => find()!.click());
}
