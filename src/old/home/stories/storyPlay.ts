import { makeAutoObservable } from 'mobx';
import type { Story, StoryPage } from './stories';

export const isVideo = ({ image }: StoryPage) => image.endsWith('mp4');

/** How long a page is shown, in seconds. A video that hasn't loaded only gets the time of a picture. */
export const displaySeconds = (page: StoryPage, isLoaded: boolean) => (isLoaded && isVideo(page) ? 20 : 15);

/** The user's position in the stories, which play page by page, one story after another. */
export class StoryPlay {
  index = 0;
  private readonly pages: readonly { story: Story; page: StoryPage; pageIndex: number }[];

  constructor(
    stories: readonly Story[],
    startStory: number,
    private readonly onEnd: () => void,
  ) {
    this.pages = stories.flatMap((story) => story.pages.map((page, pageIndex) => ({ story, page, pageIndex })));
    const startPage = stories.slice(0, startStory).reduce((sum, { pages }) => sum + pages.length, 0);
    this.index = Math.min(startPage, Math.max(this.pages.length - 1, 0));
    makeAutoObservable<StoryPlay, 'pages' | 'onEnd'>(this, { pages: false, onEnd: false });
  }

  get current() {
    return this.pages[this.index];
  }

  next(): void {
    if (this.index + 1 < this.pages.length) this.index++;
    else this.onEnd();
  }

  back(): void {
    if (this.index > 0) this.index--;
  }
}
