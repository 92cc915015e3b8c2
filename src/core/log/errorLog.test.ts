import { expect, test, vi } from 'vitest';
import { memoryFiles } from '../../platform/files';
import { errorFileText } from './errorFileText';
import { ErrorLog } from './errorLog';

test('errors are added to the file, without secrets', async () => {
  const errors = new ErrorLog(memoryFiles());
  expect(await errorFileText(errors)).toBe("Couldn't read file");
  const failure = new Error('token=abc');
  errors.record('No stack');
  errors.record(failure);
  expect(errors.list.map(({ error }) => error)).toEqual(['No stack', failure]);
  await expect
    .poll(() => errorFileText(errors))
    .toMatch(/Error: token=•••\rError: token=•••\n.*errorLog\.test[^]*\r\n\r\n$/);
  expect(await errorFileText(errors)).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3}\rNo stack\rnull\r\n\r\n\d{4}/);
});

test('an error that can not be written to the file stays in the list', async () => {
  const files = memoryFiles();
  vi.spyOn(files, 'append').mockRejectedValue(new Error('Disk full'));
  const errors = new ErrorLog(files);
  errors.record(Object.create(null));
  errors.record('One more');
  expect(errors.list).toHaveLength(2);
});

test('only the newest errors stay in the file, which is rarely read for that', async () => {
  const files = memoryFiles();
  const read = vi.spyOn(files, 'read');
  const append = vi.spyOn(files, 'append');
  const errors = new ErrorLog(files);
  for (let count = 1; count <= 500; count++) errors.record(`Failure ${count} ${'.'.repeat(1000)}`);
  await expect.poll(() => append.mock.calls.length).toBe(500);
  expect(read.mock.calls.length).toBeLessThan(20);
  const text = await errorFileText(errors);
  expect(text.length).toBeLessThan(300_000);
  expect(text).not.toContain('Failure 100 ');
  expect(text).toContain('Failure 400 ');
  expect(text).toContain('Failure 500 ');
});
