import { expect, test } from 'vitest';
import { drawNavigator, step, texts } from '../../../ui/navigation/testStage';
import type { StoryFeed } from './stories';
import StoriesPage from './StoriesPage';

test('the message of a story stays on screen if its picture can’t be loaded', async () => {
  const pages = [{ image: 'missing.jpg', link: '', linkText: '' }];
  const stories = [{ id: 'winter', header: 'Winter', message: 'Ready?', circleImage: '', pages, isSeen: false }];
  const feed: Pick<StoryFeed, 'stories' | 'markSeen'> = { stories, markSeen: async () => {} };
  const navigator = await drawNavigator({ foreground: { isActive: true } });
  await step(() => void navigator.push(StoriesPage, { feed: feed as StoryFeed, startStory: 0 }));
  await step(() => document.querySelector('img')!.dispatchEvent(new Event('error')));
  expect(texts('p')).toEqual(['Ready?']);
});
