import { observable, runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { ConnectionContext } from '../../../ui/appContext';
import { draw, drawNavigator, press, step, texts } from '../../../ui/navigation/testStage';
import { CirclePicture } from './CirclePicture';
import type { StoryFeed } from './stories';
import StoriesPage from './StoriesPage';

async function openStories(...circleImages: string[]) {
  const pages = [{ image: 'missing.jpg', link: '', linkText: '' }];
  const story = { id: 'winter', header: 'Winter', message: 'Ready?', pages, isSeen: false };
  const stories = circleImages.map((circleImage) => ({ ...story, circleImage }));
  const feed: Pick<StoryFeed, 'stories' | 'markSeen'> = { stories, markSeen: async () => {} };
  const navigator = await drawNavigator({ foreground: { isActive: true } });
  await step(() => void navigator.push(StoriesPage, { feed: feed as StoryFeed, startStory: 0 }));
}
const failToLoad = (image: string) =>
  step(() => document.querySelector(`img[src="${image}"]`)!.dispatchEvent(new Event('error')));

test('the message of a story stays on screen if its picture can’t be loaded', async () => {
  await openStories('');
  await failToLoad('missing.jpg');
  expect(texts('p')).toEqual(['Ready?']);
});

test('a story shows its round picture although that of the story before couldn’t be loaded', async () => {
  await openStories('first.jpg', 'second.jpg');
  await failToLoad('first.jpg');
  await press('story.next');
  expect(document.querySelector('img[src="second.jpg"]')).not.toBeNull();
});

test('a round picture that can’t be loaded is hidden until the connection is back', async () => {
  const connection = observable({ isLost: true, lastHeard: 0 });
  await draw(
    <ConnectionContext value={connection}>
      <CirclePicture source="missing.jpg" />
    </ConnectionContext>,
  );
  const picture = () => document.querySelector('img');
  await failToLoad('missing.jpg');
  expect(picture()).toBeNull();
  await step(() => runInAction(() => (connection.isLost = false)));
  await expect.poll(picture).not.toBeNull();
});
