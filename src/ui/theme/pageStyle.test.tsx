import { expect, test, vi } from 'vitest';
import page from '../../../index.html?raw';
import { Button } from '../basics/Button';
import { draw } from '../navigation/testStage';

test('the page brings the very style that the kit’s library would add to it', async () => {
  // The library adds none in tests.
  vi.stubEnv('NODE_ENV', 'production');
  await draw(<Button label="Send" />);
  const styles = (all: Document) =>
    [...all.querySelectorAll('style[id]')].map(({ id, textContent }) => [
      id,
      textContent.replaceAll(/\s+/g, ' ').trim(),
    ]);
  const added = styles(document);
  expect(added).toHaveLength(1);
  expect(styles(new DOMParser().parseFromString(page, 'text/html'))).toEqual(added);
});
