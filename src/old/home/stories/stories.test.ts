import { autorun } from 'mobx';
import { expect, onTestFinished, test } from 'vitest';
import { createCloud } from '../../../../cloud/createCloud';
import { httpOver } from '../../../platform/http';
import { memoryPreferences } from '../../../platform/preferences';
import { StoryFeed } from './stories';

test('stories of both formats load in order, without broken ones, and seen ones stay seen', async () => {
  const cloud = createCloud([]);
  onTestFinished(() => expect(cloud.missed).toEqual([]));
  const files = 'http://static.home.localhost:4180/download';
  const broken = { id: 'broken', description_pat: `${files}/broken.json` };
  cloud.file('download/broken.json', () => new Response('{'));
  cloud.file('download/script.json', () => ({
    header: 'Last',
    cards: [{ image: `${files}/stories/winter.svg`, link_link: 'javascript:alert(1)', link_text: 'Go' }],
  }));
  cloud.file('download/stories/stories.json', () => [
    broken,
    { id: 'no description' },
    { id: 'winter', description_pat: `${files}/stories/about-winter.json` },
    { id: 'water', description_pat: `${files}/stories/about-water.json` },
    { id: 'script', description_pat: `${files}/script.json` },
  ]);
  const preferences = memoryPreferences();
  let isDebug = false;
  const feed = () => new StoryFeed({ http: httpOver(cloud.fetch), preferences, isDebug: () => isDebug });

  const first = feed();
  await first.load();
  const short = first.stories.map(({ id, pages, isSeen }) => [id, pages.length, pages[0]!.link.slice(-5), isSeen]);
  expect(short).toEqual([
    ['winter', 2, '/help', false],
    ['water', 2, 'ducts', false],
    ['script', 1, '', false],
  ]);

  await first.markSeen('water');
  const second = feed();
  await second.load();
  for (const { stories } of [first, second])
    expect(stories.filter((one) => one.isSeen).map(({ id }) => id)).toEqual(['water']);

  // The next load adds the story that failed; the others stay visible meanwhile.
  cloud.file('download/broken.json', () => ({ header: 'Mended' }));
  const counts: number[] = [];
  onTestFinished(autorun(() => counts.push(first.stories.length)));
  await first.load();
  expect(counts).toEqual([3, 4]);
  const callCount = cloud.calls.length;
  await first.load();
  expect(cloud.calls).toHaveLength(callCount);
  isDebug = true;
  cloud.file('download/stories/stories_test.json', () => []);
  await first.load();
  expect(first.stories).toEqual([]);
});
