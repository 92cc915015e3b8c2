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
