import { makeAutoObservable } from 'mobx';
import type { Story, StoryPage } from './stories';

export const isVideo = ({ image }: StoryPage) => image.endsWith('mp4');

/** How long a page stays, in seconds; one that doesn't come is waited for as long as a picture. */
export const stayOf = (page: StoryPage, hasCome: boolean) => (hasCome && isVideo(page) ? 20 : 15);

/** Where the user is in the stories: page after page, story after story. */
export class StoryPlay {
  at = 0;
  private readonly pages: readonly { story: Story; page: StoryPage; place: number }[];

  constructor(
    stories: readonly Story[],
    first: number,
    private readonly onEnd: () => void,
  ) {
    this.pages = stories.flatMap((story) => story.pages.map((page, place) => ({ story, page, place })));
    const before = stories.slice(0, first).reduce((sum, { pages }) => sum + pages.length, 0);
    this.at = Math.min(before, Math.max(this.pages.length - 1, 0));
    makeAutoObservable<StoryPlay, 'pages' | 'onEnd'>(this, { pages: false, onEnd: false });
  }

  get current() {
    return this.pages[this.at];
  }

  next(): void {
    if (this.at + 1 < this.pages.length) this.at++;
    else this.onEnd();
  }

  back(): void {
    if (this.at > 0) this.at--;
  }
}
