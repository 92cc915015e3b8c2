import { runInAction } from 'mobx';
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { nameFor } from '../../../cloud/catalog';
import { openHome } from '../../../tests/home';
import { showSearch } from '../../controls/showSearch';
import { CloudObject } from '../../core/objects/cloudObject';
import { press, step, texts, type } from '../../ui/navigation/testStage';

async function openSearch(prepare = (_home: Awaited<ReturnType<typeof openHome>>) => {}) {
  const home = await openHome();
  prepare(home);
  const { navigator } = home;
  await step(() => showSearch(navigator));
  const findElement = (selector: string) =>
    vi.waitFor(async () => {
      await act(async () => undefined);
      const found = document.querySelector<HTMLElement>(selector);
      expect(found).not.toBeNull();
      return found!;
    }, 60_000);
  const find = async (text: string) => {
    await type((await findElement('[data-testid="search.input"]')) as HTMLInputElement, text);
    await act(() => new Promise((resolve) => setTimeout(resolve, 250)));
  };
  return { ...home, home: home.cloud.accounts[0]!.home, findElement, find };
}

test('a found object can be switched and opened, and is among the recent ones afterwards', async () => {
  const { cloud, home, navigator, findElement, find } = await openSearch();
  await findElement('[data-testid="search.tab.main"]');
  await step(() => showSearch(navigator));
  expect(navigator.entries).toHaveLength(1);

  await find('garden');
  await findElement('[data-testid="search.result.602"]');
  cloud.fail('devices/:id/command', { status: 403 });
  await press('search.result.602.switch');
  await findElement('[data-testid="search.result.602"] [role="alert"]');
  await press('search.result.602.switch');
  await expect.poll(() => home.objects.get(602)).toMatchObject({ state: { status: 5 } });
  expect(document.querySelector('[data-testid="search.result.602"] [role="alert"]')).toBeNull();

  await press(`object.${0x1014001}.602.Garden lights`);
  await expect.poll(() => navigator.entries).toHaveLength(2);
  await step(() => navigator.back());
  await find('');
  expect(texts('h2')[0]).toBe('Recent · 1');
});

test('an administrator’s visit to an account leaves no recent search on the phone', async () => {
  const { app, navigator, findElement, find } = await openSearch(({ app: { admin } }) =>
    runInAction(() => (admin.token = 'token')),
  );
  const write = vi.spyOn(app.platform.preferences, 'write');
  await find('garden');
  await findElement('[data-testid="search.result.602"]');
  await press(`object.${0x1014001}.602.Garden lights`);
  await expect.poll(() => navigator.entries).toHaveLength(2);
  expect(write.mock.calls.filter(([key]) => key.startsWith('v2.search.recent'))).toEqual([]);
});

test('an update of a found object redraws only its own row', async () => {
  const { home, findElement, find } = await openSearch();
  await find('devices');
  await findElement('[data-testid="search.result.33"]');
  // Each row that is drawn reads the names of its object and of the object's controller.
  const drawnIds = new Set<number>();
  const { get } = Object.getOwnPropertyDescriptor(CloudObject.prototype, 'name')!;
  const spy = vi.spyOn(CloudObject.prototype, 'name', 'get').mockImplementation(function (this: CloudObject) {
    drawnIds.add(this.id);
    return get!.call(this);
  });
  onTestFinished(() => spy.mockRestore());
  await step(() => home.set(33, 'state.value', 19.5));
  await expect.poll(() => texts('[data-testid="search.result.33"]')[0]).toContain('19.5');
  expect([...drawnIds].toSorted()).toEqual([33, 412]);
});

test('found devices tell apart two controllers with the same name', async () => {
  const { home, findElement, find } = await openSearch();
  await find('garden');
  await findElement('[data-testid="search.result.602"]');
  const details = () => texts('[data-testid="search.result.602"]')[0];
  expect(details()).toContain('House · ');
  await step(() => home.set(230, 'name', 'House'));
  await expect.poll(details).toContain('House QC40-000412 · ');
});

test('found objects with equal names show their serial number or where they are connected', async () => {
  const { home, find, findElement } = await openSearch();
  for (const id of [97, 230]) home.set(id, 'name', 'Barn');
  const rows = (ids: number[]) => ids.flatMap((id) => texts(`[data-testid="search.result.${id}"]`));
  await find('barn');
  await findElement('[data-testid="search.result.97"]');
  await expect.poll(() => rows([97, 230]).join()).toMatch(/QC40-000097.*QC40-000230/);
  home.set(44, 'name', nameFor(0x1003001, 'en'));
  await find(nameFor(0x1003001, 'en'));
  await findElement('[data-testid="search.result.44"]');
  expect(rows([44])[0]).toContain('House · Д44.1');
});

test('a found object looks outdated while its controller is offline', async () => {
  const { home, findElement, find } = await openSearch();
  await find('living');
  await findElement('[data-testid="search.result.33"]');
  await step(() => home.set(412, 'state.status', 0));
  await expect.poll(() => texts('[data-stale]')).toHaveLength(1);
});

test('the search doesn’t say that nothing was found if the objects couldn’t be loaded', async () => {
  const { findElement, find } = await openSearch(({ cloud }) => cloud.fail('objects/sse/ids', { error: 5022 }));
  await find('garden');
  const failure = await findElement('[role="alert"]');
  expect(failure.textContent).toContain('Could not load');
  expect(document.body.textContent).not.toContain('Nothing found');
});

test('settings of the account are found too', async () => {
  const { navigator, findElement, find } = await openSearch();
  await find('sessions');
  await findElement('[data-testid="search.settings.profile.settings.sessions"]');
  await press('search.settings.profile.settings.sessions');
  await expect.poll(() => navigator.entries).toHaveLength(2);
});
