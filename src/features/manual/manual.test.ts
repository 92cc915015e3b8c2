import { expect, test } from 'vitest';
import { createCloud } from '../../../cloud/createCloud';
import { memoryFiles } from '../../platform/files';
import { httpOver } from '../../platform/http';
import { fetchManual } from './manual';

const path = 'download/polnoe_rukovodstvo_qelvocontrol_4_0.pdf';
const published = Date.parse('Wed, 04 Mar 2026 09:00:00 GMT');
const hour = 60 * 60 * 1000;

test('the manual is cached, fetched again only when a clearly newer one is out or it is damaged, and available offline', async () => {
  const cloud = createCloud([]);
  const stored = memoryFiles();
  let lastModified = 0;
  const read = async (name: string) => {
    const file = await stored.read(name);
    return file && new File([file], name, { lastModified });
  };
  const device = { http: httpOver(cloud.fetch), files: { ...stored, read } };
  const methods = () => cloud.calls.splice(0).map(({ method }) => method);

  const first = await fetchManual(device);
  expect([first.type, first.size > 500, methods()]).toEqual(['application/pdf', true, ['GET']]);
  lastModified = published - 23 * hour;
  await fetchManual(device);
  expect(methods()).toEqual(['HEAD']);
  lastModified = published - 25 * hour;
  await fetchManual(device);
  expect(methods()).toEqual(['HEAD', 'GET']);

  cloud.fail(`HEAD ${path}`, 'drop');
  expect((await fetchManual(device)).size).toBe(first.size);
  lastModified = published;
  await stored.replace(first.name, first.slice(0, -100));
  expect((await fetchManual(device)).size).toBe(first.size);
  cloud.fail(`GET ${path}`, { body: '<p>Sign in' });
  await expect(fetchManual({ ...device, files: memoryFiles() })).rejects.toThrow('No manual');
});
