import { expect, test } from 'vitest';
import { DeviceFiles } from './deviceFiles';
import { makeClients } from './testClients';

const house = 412;

test('lists, downloads, restores and deletes the backups of a controller', async () => {
  const { newCabinet } = makeClients('new', undefined, ['controllers']);
  const files = new DeviceFiles(newCabinet);
  const [latest, older] = await files.list(house, 'backups');
  expect(latest!.createdAt).toBeGreaterThan(older!.createdAt);
  const bytes = await files.download(house, 'backups', latest!.id);
  expect(bytes.length).toBeGreaterThan(0);
  await files.delete(house, 'backups', latest!.id);
  expect(await files.list(house, 'backups')).toEqual([older]);

  expect(await files.restore(house, new File([bytes], 'House.BIN'))).toMatch(/./);
  for (const file of [new File([], 'a.bin'), new File(['x'], 'a.txt')])
    await expect(files.restore(house, file)).rejects.toThrow('Expected non-empty .bin file');
});

test('skips invalid backups', async () => {
  const backups = [{ id: 5, created_at: 100 }, { id: '5', created_at: 300 }, { id: 6, name: 'b', created_at: 200 }, 7];
  const client = { v3Call: async () => ({ backups }) } as unknown as ConstructorParameters<typeof DeviceFiles>[0];
  expect(await new DeviceFiles(client).list(1, 'backups')).toEqual([
    { id: 6, name: 'b', createdAt: 200 },
    { id: 5, name: '', createdAt: 100 },
  ]);
});
