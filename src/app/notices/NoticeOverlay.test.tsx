import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Notices } from '../../core/notices';
import { draw, press, step, texts } from '../../ui/navigation/testStage';
import { NoticeOverlay } from './NoticeOverlay';

const notices = new Notices();
const foreground = observable({ isActive: true });
const setActive = (isActive: boolean) => step(() => runInAction(() => (foreground.isActive = isActive)));
const wait = (seconds: number) => step(() => vi.advanceTimersByTime(seconds * 1000));
/** How long a notice takes to slide out, in seconds. */
const slideSeconds = 0.24;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a notice stays for its full time once it is visible', async () => {
  notices.show({ title: 'early', tone: 'neutral' });
  vi.advanceTimersByTime(60_000);
  await draw(<NoticeOverlay notices={notices} foreground={foreground} />);
  await wait(1);
  expect(texts('button')).toEqual(['early']);
  await step(() => notices.show({ title: 'second', tone: 'success' }));
  await wait(1.9);
  expect(texts('[data-shown]')).toEqual(['second']);
  await setActive(false);
  await wait(60);
  await setActive(true);
  await wait(1.9);
  expect(texts('[data-shown]')).toEqual(['second']);
  await wait(0.1);
  await wait(slideSeconds);
  expect(texts('button')).toEqual(['']);
});

test('a failure stays long enough to be read, up to a limit', async () => {
  await draw(<NoticeOverlay notices={notices} foreground={foreground} />);
  const title = 'Unable to connect to the server. Try again.';
  for (const [text, seconds] of [
    [title, 4],
    [title.repeat(100), 9],
  ] as const) {
    await step(() => notices.show({ title: text, tone: 'error' }));
    await wait(seconds);
    expect(texts('[data-shown]')).toEqual([text]);
    await wait(1);
    expect(texts('[data-shown]')).toEqual([]);
  }
});

test('a notice with details opens on a tap, doesn’t expire then, and closes on the next tap, unless that is the second one of a double tap', async () => {
  await draw(<NoticeOverlay notices={notices} foreground={foreground} />);
  await step(() => notices.show({ title: 'Not saved', details: 'Error 3004', tone: 'error' }));
  await wait(1);
  await press('Not saved');
  await press('Not savedError 3004');
  await wait(60);
  expect(texts('button')).toEqual(['Not savedError 3004']);
  await press('Not savedError 3004');
  await wait(slideSeconds);
  expect(texts('button')).toEqual(['']);

  await step(() => notices.show({ title: 'Sent', details: '  ', tone: 'success' }));
  // The second tap on the button that the notice has just covered.
  await press('Sent');
  await wait(1);
  expect(texts('[data-shown]')).toEqual(['Sent']);
  await press('Sent');
  await wait(slideSeconds);
  expect(texts('button')).toEqual(['']);
});
