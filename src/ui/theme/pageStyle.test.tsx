import { expect, test, vi } from 'vitest';
import page from '../../../index.html?raw';
import { Button } from '../basics/Button';
import { draw } from '../navigation/testStage';

test('the page already contains the style that React Aria would add', async () => {
  // React Aria adds no style in tests.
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
