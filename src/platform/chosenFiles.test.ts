import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pickFile } from './chosenFiles';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a double tap opens one file dialog, and a later tap another', async () => {
  const click = vi.fn<() => void>();
  vi.stubGlobal('document', { createElement: () => ({ click, addEventListener() {} }) });
  void pickFile('.bin');
  vi.advanceTimersByTime(300);
  expect(await pickFile('.bin')).toBeUndefined();
  vi.advanceTimersByTime(300);
  void pickFile('.bin');
  expect(click).toHaveBeenCalledTimes(2);
});
