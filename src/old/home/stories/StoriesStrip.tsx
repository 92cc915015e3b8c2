import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { Button } from 'react-aria-components/Button';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useServices } from '../../../ui/services';
import { CirclePicture } from './CirclePicture';
import type { Story, StoryFeed } from './stories';
import styles from './StoriesStrip.module.css';

const StoriesPage = lazy(() => import('./StoriesPage'));

const foldOffset = 50;

/** Whether the strip is folded. The page below reports how the user scrolls or pulls it. */
export class StripFold {
  isFolded = true;

  constructor(readonly feed: StoryFeed) {
    makeAutoObservable(this, { feed: false });
  }

  scroll(offset: number): void {
    if (offset > foldOffset) this.isFolded = true;
  }

  /** Unfolds only for stories that the user hasn't seen. */
  pull(direction: number): void {
    if (direction > 0 && this.feed.stories.some(({ isSeen }) => !isSeen)) this.isFolded = false;
  }

  unfold(): void {
    this.isFolded = false;
  }
}

/** The maker's stories as round pictures; when folded, the first three overlap. */
export const StoriesStrip = observer(function StoriesStrip({ fold }: { fold: StripFold }) {
  const { app, navigator } = useServices();
  const { feed, isFolded } = fold;
  const { stories } = feed;
  const { debugEnabled } = app.settings.current;
  useEffect(() => void feed.load(), [feed, debugEnabled]);
  const preload = useEffectEvent(() => preloadPictures(stories));
  useEffect(() => preload(), [stories.length]);
  if (!stories.length) return <div className={styles.empty} />;

  return (
    <section className={styles.strip} data-folded={isFolded || undefined} aria-label={translate('Stories')}>
      <ul data-sideways inert={isFolded}>
        {stories.map(({ id, header, circleImage, isSeen }, at) => (
          <li key={id} style={{ '--at': at }}>
            <Button
              className={styles.ring!}
              aria-label={header}
              onPress={() => void navigator.push(StoriesPage, { feed, startStory: at })}
              data-seen={isSeen || undefined}
              data-testid={`story.${id}`}
            >
              <span className={styles.picture}>
                <CirclePicture source={circleImage} />
              </span>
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

/** Preloads the stories' pictures. */
function preloadPictures(stories: readonly Story[]): void {
  for (const { image } of stories.flatMap(({ pages }) => pages)) if (image.endsWith('.jpg')) new Image().src = image;
}
