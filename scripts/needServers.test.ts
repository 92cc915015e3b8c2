import { expect, test } from 'vitest';
import own from '../build.settings.json';
import readme from '../README.md?raw';
import { missingServers } from './needServers';

test('a build needs the address of every server, but no hosts for streams', () => {
  const newCabinet = { ...own.newCabinet, develop: undefined, streamHosts: {} };
  expect(missingServers({ ...own, newCabinet, oldCabinet: undefined, files: '' })).toEqual([
    'newCabinet.develop',
    'oldCabinet.production',
    'oldCabinet.retiredHost',
    'files',
  ]);
});

test('the minimal settings in the README are sufficient', () => {
  const [, least = ''] = /```json\n([^`]+)```/.exec(readme) ?? [];
  expect(missingServers(JSON.parse(least))).toEqual([]);
});
