import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { failureCode, notFound } from '../../core/api/errors';
import { CloudObject } from '../../core/objects/cloudObject';
import { makeStore } from '../../core/objects/testStore';
import { settle } from '../../core/realtime/testStreams';
import { PageObject } from './pageObject';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each(['v3', 'v4'] as const)(
  'an object that was deleted elsewhere disappears from its page, on %s',
  async (version) => {
    const path = 'settings.mode';
    const { home, listed, store } = makeStore(version, [{ id: 7001, type: 0x1018001, settings: { mode: 0 } }]);
    const page = new PageObject(store, { id: 7001, object: listed(7001) });
    page.open();
    await settle();
    home.remove(7001);
    await settle();
    // A v3 server reports it only in response to a change.
    if (version === 'v3') page.object!.queueEdit(0, path, path, () => 1);
    await settle();
    expect([page.object, failureCode(page.failure)]).toEqual([undefined, notFound]);
    page.close();
  },
);

test('the page of an object from a list tells when its updates have been missing for a minute', async () => {
  const { cloud, listed, store } = makeStore('v3', [{ id: 7001, type: 0x1018001 }]);
  const page = new PageObject(store, { id: 7001, object: listed(7001) });
  // A page is drawn before it opens its object.
  const seen: boolean[] = [];
  const stop = autorun(() => seen.push(page.isLost));
  for (let count = 0; count < 13; count++) cloud.fail('sse/devices/:id', { status: 502 });
  page.open();
  await settle(61_000);
  expect(seen.at(-1)).toBe(true);
  await settle(5_000);
  expect(seen.at(-1)).toBe(false);
  stop();
  page.close();
});

test('the page of an object from a list knows at once that its controller is offline', () => {
  const { listed, store } = makeStore('v4', [{ id: 7001, type: 0x1018001 }]);
  const object = listed(7001);
  object.relatedObjects = [new CloudObject({ id: 7000, type: 0x1001006, state: { status: 0 } })];
  expect(new PageObject(store, { id: 7001, object }).object?.isSystemOffline).toBe(true);
});
