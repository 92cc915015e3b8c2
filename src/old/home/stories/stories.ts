import { makeAutoObservable, observableRef } from 'mobx';
import type { Json, JsonMap } from '../../../core/json/json';
import { readJsonPath } from '../../../core/json/read';
import { attempt } from '../../../core/settings/storing';
import { Turns } from '../../../core/turns';
import { buildSettings } from '../../../platform/buildSettings';
import type { Http } from '../../../platform/http';
import type { Preferences } from '../../../platform/preferences';

export interface StoryPage {
  /** A picture, or a video if the address ends with ".mp4". */
  image: string;
  /** The link of the page's button; empty if there is no button. */
  link: string;
  linkText: string;
}

export interface Story {
  id: string;
  header: string;
  message: string;
  circleImage: string;
  pages: readonly StoryPage[];
  isSeen: boolean;
}

interface StoryServices {
  http: Http;
  preferences: Preferences;
  /** Developers see unpublished stories. */
  isDebug(): boolean;
}

const timeLimit = 20_000;
const seenKey = (id: string) => `story-${id}`;

/** The maker's picture stories, and which of them the user has seen. */
export class StoryFeed {
  /** In the maker's order. The first load adds them one by one. */
  stories: readonly Story[] = [];
  /** The name of the list that has loaded or is loading. */
  private listName: string | undefined;
  private readonly turns = new Turns();

  constructor(private readonly services: StoryServices) {
    makeAutoObservable<StoryFeed, 'services' | 'listName' | 'turns'>(this, {
      stories: observableRef,
      services: false,
      listName: false,
      turns: false,
    });
  }

  /** Loads the list once; again after a failure or for another list. Never rejects: unreadable stories are missing. */
  async load(): Promise<void> {
    const name = this.services.isDebug() ? 'stories_test' : 'stories';
    if (name === this.listName) return;
    this.listName = name;
    const turn = this.turns.next();
    const isFirst = !this.stories.length;
    const allowReload = () => {
      if (!turn.isOver) this.listName = undefined;
    };
    const list = await attempt('stories load failed: ', () =>
      this.fetchJson(`${buildSettings.files}/download/stories/${name}.json`),
    );
    if (!Array.isArray(list)) return allowReload();
    const storyLoads = list.map((entry) => attempt('story load failed: ', () => this.readStory(entry)));
    const loaded: Story[] = [];
    for (const [at, storyLoad] of storyLoads.entries()) {
      let story = await storyLoad;
      if (turn.isOver) return;
      if (story === undefined) {
        allowReload();
        story = this.stories.find(({ id }) => id === readJsonPath(['id'], list[at], 'text'));
      }
      if (story) loaded.push(story);
      if (isFirst) this.replaceStories(loaded);
    }
    if (!isFirst) this.replaceStories(loaded);
  }

  async markSeen(id: string): Promise<void> {
    this.stories = this.stories.map((story) => (story.id === id ? { ...story, isSeen: true } : story));
    await attempt('story mark save failed: ', () => this.services.preferences.write(seenKey(id), true));
  }

  private replaceStories(loaded: readonly Story[]) {
    // The user may have seen some of them during the load.
    const seenIds = new Set(this.stories.filter(({ isSeen }) => isSeen).map(({ id }) => id));
    this.stories = loaded.map((story) => (seenIds.has(story.id) ? { ...story, isSeen: true } : story));
  }

  /** Null for an entry without a description. */
  private async readStory(entry: Json): Promise<Story | null> {
    const address = readJsonPath(['description_pat'], entry, 'text');
    if (address === undefined) return null;
    const id = readJsonPath(['id'], entry, 'text') ?? '';
    const description = await this.fetchJson(address);
    const text = (key: string) => readJsonPath([key], description, 'text') ?? '';
    const isSeen = await attempt('story mark load failed: ', () => this.services.preferences.readFlag(seenKey(id)));
    return {
      id,
      header: text('header'),
      message: text('message'),
      circleImage: text('circle_img_link'),
      pages: pagesIn(description),
      isSeen: isSeen ?? false,
    };
  }

  private async fetchJson(url: string): Promise<JsonMap | Json[]> {
    const { status, body } = await this.services.http({ url, method: 'GET', signal: AbortSignal.timeout(timeLimit) });
    if (status !== 200) throw new Error(`Status ${status}`);
    const content: unknown = await new Response(body).json();
    if (typeof content !== 'object' || content === null) throw new Error('Neither a list nor a description');
    return content as JsonMap | Json[];
  }
}

function pagesIn(description: Json): StoryPage[] {
  const cards = readJsonPath(['cards'], description, 'list') ?? [];
  if (cards.length)
    return cards.map((card) => pageOf(card, readJsonPath(['image'], card, 'text'), ['link_link', 'link_text']));
  const images = readJsonPath(['card_img_link_list'], description, 'list') ?? [];
  return images.map((image) => pageOf(description, readJsonPath([], image, 'text'), ['link', 'link_text']));
}

function pageOf(source: Json, image: string | undefined, [link, linkText]: readonly [string, string]): StoryPage {
  const address = readJsonPath([link], source, 'text') ?? '';
  return {
    image: image ?? '',
    // It opens outside the app, so only web pages, phone numbers and mail addresses are allowed.
    link: /^(https?|tel|mailto):/i.test(address) ? address : '',
    linkText: readJsonPath([linkText], source, 'text') ?? '',
  };
}
