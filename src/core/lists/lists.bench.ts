import { when } from 'mobx';
import { expect, test } from 'vitest';
import { versions, type Version } from '../realtime/testStreams';
import { LightObjects } from './objectLists';
import { startLists } from './testLists';

/** How many milliseconds 1000 readings take on a list of `deviceCount` objects: the shortest of several runs. */
async function timeOf(version: Version, deviceCount: number): Promise<number> {
  const { cloud, lists } = startLists(version, deviceCount);
  const list = new LightObjects(lists.feeds, { kind: 'devices', types: [0x1018000] });
  await list.refresh();
  const stream = [...cloud.streams.open].at(-1)!;
  const last = list.items.at(-1)!;
  const times: number[] = [];
  for (let run = 1; run <= 7; run++) {
    const began = performance.now();
    for (let i = 1; i <= 1000; i++) {
      const { id } = list.items.at(-1 - (i % 50))!;
      const instance = { root: 'objects', id };
      stream.send('update', { updates: [{ instance, jsonpath: '$.state.value', value: run * 1000 + i }] });
    }
    await when(() => last.valueAt('state.value') === run * 1000 + 1000);
    times.push(performance.now() - began);
  }
  return Math.min(...times);
}

test.each(versions)(
  '%s: a reading costs a list of 5000 objects less than 3 times what it costs one of 50',
  async (version) => {
    const [few, many] = [await timeOf(version, 50), await timeOf(version, 5000)];
    expect(many / few).toBeLessThan(3);
  },
);
