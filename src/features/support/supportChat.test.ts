import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { catalog } from '../../../cloud/catalog';
import { Access } from '../../core/api/access';
import type { App } from '../../core/app';
import { runCatalog } from '../../core/catalog/catalog';
import type { Hub } from '../../core/hub';
import { feedsOf } from '../../core/lists/testLists';
import { Notices } from '../../core/notices';
import { CloudObject } from '../../core/objects/cloudObject';
import { loadTexts } from '../../core/texts/translate';
import { memoryPlatform } from '../../platform/memoryPlatform';
import { openSupportChat } from './supportChat';

beforeAll(async () => {
  runCatalog(catalog);
  await loadTexts('en', memoryPlatform().readAsset);
});
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const controller = (id: number, name: string) =>
  new CloudObject({ id, type: 0x1001006, name, serial_number: `QC-${id}` });

const arrives = <T>(value: T) => new Promise<T>((resolve) => setTimeout(() => resolve(value), 100));

/** An account with two controllers. The cloud only sends the details of the first. */
function start(feeds?: object) {
  const opened: string[] = [];
  const platform = memoryPlatform({ openOutside: async (link) => opened.push(decodeURIComponent(link)) > 0 });
  const access = new Access();
  access.switchTo({ cabinet: 'new', token: 'a' });
  const session = { isDemo: false, account: { email: 'ann@home.test' } };
  const app = { platform, access, session, notices: new Notices() } as unknown as App;
  const controllers = [controller(1, 'House'), controller(2, 'Garage')];
  const hub = {
    lists: { feeds: feeds ?? feedsOf(controllers), systems: { ids: [1, 2] } },
    objects: {
      fetchObject: (id: number) => (id === 1 ? arrives(controller(1, 'New house')) : new Promise(() => {})),
    },
  } as unknown as Hub;
  return { app, hub, access, opened };
}

test('the chat opens once, after ten seconds at most, and says that data is missing', async () => {
  const { app, hub, opened } = start();
  const first = openSupportChat(app, hub, 'telegram');
  await openSupportChat(app, hub, 'whatsapp');
  await vi.advanceTimersByTimeAsync(9_900);
  expect(opened).toEqual([]);
  await vi.advanceTimersByTimeAsync(200);
  await first;
  expect(opened).toHaveLength(1);
  expect(opened[0]).toMatch(/telegram\?text=Hello! My login is ann@home.test/);
  expect(opened[0]).toMatch(
    /New house\n.+\nSerial number: QC-1\n\nGarage\n.+\n.+: QC-2\n\nThe data on the controllers is incomplete/,
  );
});

test.each([
  ['is refused', () => Promise.reject(new Error('broken'))],
  ['doesn’t come', () => new Promise(() => {})],
])('if the list of controllers %s, they are loaded by their known ids', async (_, load) => {
  const { app, hub, opened } = start({ open: () => ({ load, close() {} }) });
  const chat = openSupportChat(app, hub, 'telegram');
  await vi.advanceTimersByTimeAsync(10_000);
  await chat;
  expect(opened[0]).toMatch(/New house\n.+\nSerial number: QC-1\n\nThe data on the controllers is incomplete/);
});

test('a chat that the browser has blocked, since it came long after the tap, opens at once on the next tap', async () => {
  const { app, hub, opened } = start();
  vi.spyOn(app.platform, 'openOutside').mockResolvedValueOnce(false);
  const chat = openSupportChat(app, hub, 'telegram');
  await vi.advanceTimersByTimeAsync(10_000);
  await chat;
  expect([opened, app.notices.current?.title]).toEqual([[], 'Could not open the support chat']);
  await openSupportChat(app, hub, 'telegram');
  expect(opened[0]).toContain('New house');
});

test('after a change of account no chat opens, and no notice is shown', async () => {
  const { app, hub, access, opened } = start();
  const chat = openSupportChat(app, hub, 'telegram');
  await vi.advanceTimersByTimeAsync(3_000);
  access.switchTo({ token: 'b' });
  app.notices.hide();
  await vi.advanceTimersByTimeAsync(10_000);
  await chat;
  expect([opened, app.notices.current]).toEqual([[], undefined]);
});
