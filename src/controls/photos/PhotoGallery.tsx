import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { CheckBox } from '../../ui/basics/CheckBox';
import { longPressHandlers } from '../../ui/lists/longPressHandlers';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { Selection } from '../../ui/lists/selection';
import { SelectionBar } from '../../ui/lists/SelectionBar';
import { lazy } from '../../ui/navigation/lazy';
import { useBack, useHolder, useNavigator } from '../../ui/navigation/page';
import { EmptyState } from '../../ui/states/EmptyState';
import { ErrorBox } from '../../ui/states/ErrorBox';
import { Skeleton } from '../../ui/states/Skeleton';
import { shortDate } from '../fileNames';
import { type Photo, Photos, type PhotoSource } from './photos';
import styles from './photos.module.css';
import { Picture } from './Picture';

const PhotoPage = lazy(() => import('./PhotoPage'));

interface PhotoGalleryProps {
  source: PhotoSource;
  /** Begins the names of saved files. */
  objectName: string;
}

/** The photos of a camera. If they can't be deleted, a long press starts a selection to save. */
export const PhotoGallery = observer(function PhotoGallery({ source, objectName }: PhotoGalleryProps) {
  const { platform, notices, access } = useApp();
  const photos = useHolder(() => new Photos(source, objectName, { platform, notices }));
  const selection = useHolder(() => new Selection<Photo>(() => photos.visiblePhotos));
  const saveAll = () =>
    selection.run(
      async (chosen) => {
        for (const photo of chosen) await photos.save(photo);
      },
      (failure) => access.failureText(failure),
    );

  return (
    <PullToRefresh onRefresh={() => photos.photoList.load()}>
      {selection.isOn && <SelectionActions selection={selection} onSave={() => void saveAll()} />}
      <GalleryContent photos={photos} selection={selection} />
    </PullToRefresh>
  );
});

interface GalleryContentProps {
  photos: Photos;
  selection: Selection<Photo>;
}

const GalleryContent = observer(function GalleryContent({ photos, selection }: GalleryContentProps) {
  const { access } = useApp();
  const navigator = useNavigator();
  const { photoList, allPhotos, visiblePhotos } = photos;
  const openPhoto = (photo: Photo) => void navigator.push(PhotoPage, { photos, initialPhoto: photo });
  if (allPhotos.length)
    return (
      <>
        {photoList.state === 'failed' && (
          <div className={styles.failure}>
            <ErrorBox text={access.failureText(photoList.error)} onRetry={() => void photoList.load()} />
          </div>
        )}
        <ul className={styles.gallery}>
          {visiblePhotos.map((photo) => (
            <Tile key={photo.id} photos={photos} photo={photo} selection={selection} onOpen={() => openPhoto(photo)} />
          ))}
        </ul>
        {visiblePhotos.length < allPhotos.length && (
          <div className={styles.more}>
            <Button kind="plain" label={translate('Show more')} onPress={() => photos.showMore()} id="photos.more" />
          </div>
        )}
      </>
    );
  if (photoList.state === 'failed')
    return (
      <EmptyState
        icon="alert"
        title={access.failureText(photoList.error)}
        onRetry={() => void photoList.load()}
        retryId="photos.retry"
      />
    );
  if (photoList.state === 'loaded')
    return <EmptyState icon="qci-photo-camera" title={translate('photos.none')} hint={translate('photos.noneHint')} />;
  return <Skeleton kind="cards" rows={3} />;
});

interface SelectionActionsProps {
  selection: Selection<Photo>;
  onSave: () => void;
}

const SelectionActions = observer(function SelectionActions({ selection, onSave }: SelectionActionsProps) {
  useBack(() => selection.leave());
  return (
    <div className={styles.choice}>
      <SelectionBar
        selection={selection}
        actions={[
          { id: 'photos.save', label: translate('Save'), icon: 'assets/icons/update_app.svg', onPress: onSave },
        ]}
      />
      <Button
        kind="text"
        label={translate('Cancel')}
        isDisabled={selection.isBusy}
        onPress={() => selection.leave()}
        id="photos.cancel"
      />
    </div>
  );
});

interface TileProps {
  photos: Photos;
  photo: Photo;
  selection: Selection<Photo>;
  onOpen: () => void;
}

const Tile = observer(function Tile({ photos, photo, selection, onOpen }: TileProps) {
  const { name, time } = photo;
  const { isOn } = selection;
  const [isLoaded, setLoaded] = useState(false);
  const isChosen = selection.has(photo);
  const toggle = () => selection.toggle(photo);
  const caption = time ? shortDate(time) : name;
  // The end of the long press that started the selection neither opens nor deselects the photo.
  const wasOn = useRef(isOn);
  const press = () => {
    if (isOn === wasOn.current) (isOn ? toggle : onOpen)();
  };
  const holdHandlers = photos.source.remove || !isLoaded ? {} : longPressHandlers(() => selection.begin(photo));
  return (
    <li className={styles.tile} {...holdHandlers}>
      <Pressable
        className={styles.picture!}
        aria-label={caption}
        isDisabled={!isLoaded}
        onPressStart={() => (wasOn.current = selection.isOn)}
        onPress={press}
        data-testid={`photo.${photo.id}`}
      >
        <Picture photos={photos} photo={photo} onLoaded={() => setLoaded(true)} />
      </Pressable>
      {isOn && isLoaded && (
        <div className={styles.check}>
          <CheckBox isChecked={isChosen} onChange={toggle} id={`photo.${photo.id}.chosen`}>
            <span className={styles.hidden}>{caption}</span>
          </CheckBox>
        </div>
      )}
      <p className={styles.caption}>{caption}</p>
    </li>
  );
});
