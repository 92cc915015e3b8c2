import { makeAutoObservable } from 'mobx';
import type { Story, StoryPage } from './stories';

export const isVideo = ({ image }: StoryPage) => image.endsWith('mp4');

/** How long a page is shown, in seconds. A video that hasn't loaded only gets the time of a picture. */
export const stayOf = (page: StoryPage, isLoaded: boolean) => (isLoaded && isVideo(page) ? 20 : 15);

/** The user's position in the stories, which play page by page, one story after another. */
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
