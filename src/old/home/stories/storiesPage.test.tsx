import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { ConnectionContext } from '../../../ui/appContext';
import { draw, drawNavigator, step, texts } from '../../../ui/navigation/testStage';
import { CirclePicture } from './CirclePicture';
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

test('a round picture that can’t be loaded is hidden until the connection is back', async () => {
  const connection = observable({ isLost: true, lastHeard: 0 });
  await draw(
    <ConnectionContext value={connection}>
      <CirclePicture source="missing.jpg" />
    </ConnectionContext>,
  );
  const picture = () => document.querySelector('img');
  await step(() => picture()!.dispatchEvent(new Event('error')));
  expect(picture()).toBeNull();
  await step(() => runInAction(() => (connection.isLost = false)));
  await expect.poll(picture).not.toBeNull();
});
