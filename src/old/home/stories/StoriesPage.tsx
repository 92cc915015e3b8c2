import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { CirclePicture } from './CirclePicture';
import type { StoryFeed, StoryPage } from './stories';
import styles from './StoriesPage.module.css';
import { isVideo, displaySeconds, StoryPlay } from './storyPlay';

interface StoriesPageProps {
  feed: StoryFeed;
  startStory: number;
  close: () => void;
}

/** Plays the stories one after another in full screen. A tap on the left goes back, one on the right goes on. */
export default observer(function StoriesPage({ feed, startStory, close }: StoriesPageProps) {
  const { platform } = useApp();
  const [play] = useState(() => new StoryPlay(feed.stories, startStory, close));
  const { current } = play;
  const id = current?.story.id;
  useEffect(() => {
    if (id === undefined) close();
    else void feed.markSeen(id);
  }, [feed, id, close]);
  if (!current) return null;

  const { story, page, pageIndex: shownIndex } = current;
  return (
    <article className={styles.page} aria-label={story.header}>
      <Card key={play.index} page={page} onEnd={() => play.next()}>
        {(seconds) => (
          <div className={styles.progress} aria-hidden="true">
            {story.pages.map((_, index) => (
              <span key={index} data-state={index < shownIndex ? 'seen' : index === shownIndex ? 'shown' : undefined}>
                <i style={{ animationDuration: `${seconds}s` }} />
              </span>
            ))}
          </div>
        )}
      </Card>
      <Pressable
        className={styles.back!}
        aria-label={translate('Back')}
        onPress={() => play.back()}
        data-testid="story.back"
      />
      <Pressable
        className={styles.next!}
        aria-label={translate('Next')}
        onPress={() => play.next()}
        data-testid="story.next"
      />
      <header className={styles.header}>
        <span className={styles.avatar}>
          <CirclePicture source={story.circleImage} />
        </span>
        <h1>{story.header}</h1>
      </header>
      <div className={styles.close}>
        <Button kind="round" icon="close" label={translate('Close')} onPress={close} id="story.close" />
      </div>
      {story.message && <p className={styles.message}>{story.message}</p>}
      {page.link && page.linkText && (
        <Pressable
          className={styles.link!}
          onPress={() => void platform.openOutside(page.link)}
          data-testid="story.link"
        >
          {page.linkText}
        </Pressable>
      )}
    </article>
  );
});

interface CardProps {
  page: StoryPage;
  onEnd: () => void;
  /** Draws the progress, once the card has loaded. */
  children: (seconds: number) => ReactNode;
}

/** Some phones start a video by itself only without sound. */
function playVideo(video: HTMLVideoElement | null): void {
  video?.play().catch(() => {
    video.muted = true;
    return video.play().catch(() => undefined);
  });
}

/** One picture or video. It ends after its time, even if it can't be loaded: the story's texts can still be read. */
const Card = observer(function Card({ page, onEnd, children }: CardProps) {
  const { foreground } = useApp();
  const [isLoaded, setLoaded] = useState(false);
  const { isActive } = foreground;
  const end = useEffectEvent(onEnd);
  const seconds = displaySeconds(page, isLoaded);
  useEffect(() => {
    if (!isActive) return;
    const timer = setTimeout(() => end(), seconds * 1000);
    return () => clearTimeout(timer);
  }, [isActive, isLoaded, seconds]);
  return (
    <>
      {isVideo(page) ? (
        <video ref={playVideo} src={page.image} playsInline onPlaying={() => setLoaded(true)} />
      ) : (
        <img src={page.image} alt="" onLoad={() => setLoaded(true)} />
      )}
      {/* The card's time starts again when the user returns to the app. */}
      {isLoaded && isActive && children(seconds)}
    </>
  );
});
