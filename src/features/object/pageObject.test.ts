import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { failureCode, notFound } from '../../core/api/errors';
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
