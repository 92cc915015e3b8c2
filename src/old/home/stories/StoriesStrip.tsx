import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Button } from 'react-aria-components/Button';
import type { Story, StoryFeed } from '../../../core/api/stories';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useServices } from '../../../ui/services';
import styles from './StoriesStrip.module.css';

const StoriesPage = lazy(() => import('./StoriesPage'));

const enough = 50;

/** Whether the strip is folded. What lies under it tells how a finger moves it. */
export class StripFold {
  isFolded = true;

  constructor(private readonly feed: Pick<StoryFeed, 'stories'>) {
    makeAutoObservable<StripFold, 'feed'>(this, { feed: false });
  }

  scroll(offset: number): void {
    if (offset > enough) this.isFolded = true;
  }

  /** Only what is new is worth the room. */
  pull(way: number): void {
    if (way > 0 && this.feed.stories.some(({ isSeen }) => !isSeen)) this.isFolded = false;
  }

  unfold(): void {
    this.isFolded = false;
  }
}

/** Round pictures of the maker's stories; folded, the first three lie over each other. */
export const StoriesStrip = observer(function StoriesStrip({ fold }: { fold: StripFold }) {
  const { app, hub, navigator } = useServices();
  const { stories } = hub.stories;
  const { debugEnabled } = app.settings.current;
  useEffect(() => void hub.stories.load(), [hub, debugEnabled]);
  useEffect(() => fetchAhead(stories), [stories.length]);
  if (!stories.length) return <div className={styles.empty} />;

  const { isFolded } = fold;
  return (
    <section className={styles.strip} data-folded={isFolded || undefined} aria-label={translate('Stories')}>
      <ul data-sideways inert={isFolded}>
        {stories.map(({ id, header, circleImage, isSeen }, at) => (
          <li key={id} style={{ '--at': at }}>
            <Button
              className={styles.ring!}
              aria-label={header}
              onPress={() => void navigator.push(StoriesPage, { stories, first: at })}
              data-seen={isSeen || undefined}
              data-testid={`story.${id}`}
            >
              <span className={styles.picture}>{circleImage && <img src={circleImage} alt="" />}</span>
            </Button>
          </li>
        ))}
      </ul>
      {isFolded && (
        <Button
          className={styles.cover!}
          aria-label={translate('Stories')}
          onPress={() => fold.unfold()}
          data-testid="stories.unfold"
        />
      )}
    </section>
  );
});

/** A story opens with its pictures there. */
function fetchAhead(stories: readonly Story[]): void {
  for (const { image } of stories.flatMap(({ pages }) => pages)) if (image.endsWith('.jpg')) new Image().src = image;
}
