import { expect, test } from 'vitest';
import own from '../build.settings.json';
import readme from '../README.md?raw';
import { missingServers } from './needServers';

test('a build has to name every server, but not the hosts that they spread their streams over', () => {
  const newCabinet = { ...own.newCabinet, develop: undefined, streamHosts: {} };
  expect(missingServers({ ...own, newCabinet, oldCabinet: undefined, files: '' })).toEqual([
    'newCabinet.develop',
    'oldCabinet.production',
    'oldCabinet.retiredHost',
    'files',
  ]);
});

test('the least that the README names is enough', () => {
  const [, least = ''] = /```json\n([^`]+)```/.exec(readme) ?? [];
  expect(missingServers(JSON.parse(least))).toEqual([]);
});
