import { expect, test } from 'vitest';
import type { Story } from './stories';
import { displaySeconds, StoryPlay } from './storyPlay';

const page = (image: string) => ({ image, link: '', linkText: '' });
const story = (id: string, ...images: string[]): Story => ({
  id,
  header: '',
  message: '',
  circleImage: '',
  pages: images.map(page),
  isSeen: false,
});

test('begins with the chosen story, goes back into the one before, and ends after the last page', () => {
  let ends = 0;
  const stories = [story('a', '1.jpg', '2.jpg'), story('empty'), story('b', '3.jpg', '4.mp4')];
  const play = new StoryPlay(stories, 2, () => ends++);
  const shown = () => play.current?.page.image;
  expect(shown()).toBe('3.jpg');
  play.back();
  expect(shown()).toBe('2.jpg');
  for (const image of ['3.jpg', '4.mp4']) {
    play.next();
    expect([shown(), ends]).toEqual([image, 0]);
  }
  play.next();
  expect(ends).toBe(1);
});

test('a video is shown for longer than a picture, but gets no more time to load', () => {
  expect([
    displaySeconds(page('a.mp4'), false),
    displaySeconds(page('a.mp4'), true),
    displaySeconds(page('a.jpg'), true),
  ]).toEqual([15, 20, 15]);
});
