import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { showAlert } from '../../ui/dialogs/showAlert';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useNavigator } from '../../ui/navigation/page';
import { shortDate } from '../fileNames';
import type { Photo, Photos } from './photos';
import styles from './photos.module.css';
import { Picture } from './Picture';

interface PhotoPageProps {
  photos: Photos;
  initialPhoto: Photo;
  close: () => void;
}

/** A photo on the full screen; a swipe leads to the next or previous one. */
export default observer(function PhotoPage({ photos, initialPhoto, close }: PhotoPageProps) {
  const navigator = useNavigator();
  const { allPhotos, source } = photos;
  const { strip, photoIndex, followScroll } = useStripPosition(allPhotos, initialPhoto.id);
  const photo = allPhotos[photoIndex];
  const isEmpty = !allPhotos.length;
  useEffect(() => {
    if (isEmpty) close();
  }, [isEmpty, close]);

  const remove = async (deletedPhoto: Photo) => {
    if (await confirmDeletion(navigator, deletedPhoto)) await photos.remove(deletedPhoto);
  };
  return (
    <div className={styles.page}>
      <div
        ref={strip}
        className={styles.film}
        data-sideways
        onScroll={({ currentTarget }) => followScroll(currentTarget)}
      >
        {allPhotos.map((one, index) => (
          <div key={one.id} className={styles.frame}>
            {Math.abs(index - photoIndex) <= 1 && <Picture photos={photos} photo={one} />}
          </div>
        ))}
      </div>
      <header className={styles.top}>
        <Button kind="round" icon="close" label={translate('Close')} onPress={close} id="photo.close" />
        {photo && <p>{photoTitle(photo)}</p>}
        {photo && (
          <Button
            kind="round"
            icon="assets/icons/update_app.svg"
            label={translate('Save')}
            isBusy={photos.isBusy(photo, 'save')}
            onPress={() => void photos.save(photo)}
            id="photo.save"
          />
        )}
        {photo && source.remove && (
          <Button
            kind="round"
            icon="qelvo-icon-trash-can"
            label={catalogText('global.delete')}
            isBusy={photos.isBusy(photo, 'remove')}
            onPress={() => void remove(photo)}
            id="photo.delete"
          />
        )}
      </header>
    </div>
  );
});

/** The position in the strip of photos, which stays at its photo when others are added or removed. */
function useStripPosition(allPhotos: readonly Photo[], initialId: Photo['id']) {
  const strip = useRef<HTMLDivElement>(null);
  const [scrolledIndex, setScrolledIndex] = useState(() => allPhotos.findIndex(({ id }) => id === initialId));
  const photoIndex = Math.min(Math.max(scrolledIndex, 0), allPhotos.length - 1);
  const shownId = useRef(initialId);
  const keepPhotoInPlace = useEffectEvent(() => {
    const newIndex = allPhotos.findIndex(({ id }) => id === shownId.current);
    if (newIndex < 0) shownId.current = allPhotos[photoIndex]?.id ?? initialId;
    else strip.current!.scrollTo({ left: newIndex * strip.current!.clientWidth, behavior: 'instant' });
  });
  useLayoutEffect(() => keepPhotoInPlace(), [allPhotos]);
  const followScroll = ({ scrollLeft, clientWidth }: Element) => {
    const newIndex = Math.round(scrollLeft / clientWidth);
    shownId.current = allPhotos[newIndex]?.id ?? shownId.current;
    setScrolledIndex(newIndex);
  };
  return { strip, photoIndex, followScroll };
}

const photoTitle = ({ time, name }: Photo) => (time ? shortDate(time) : name);

async function confirmDeletion(navigator: AppNavigator, photo: Photo): Promise<boolean> {
  const answer = await showAlert(navigator, {
    title: catalogText('app.photoDeleteTitle'),
    text: catalogText('app.photoDeleteDescription', { date: photoTitle(photo) }),
    actions: [
      { id: 'cancel', label: catalogText('global.cancel') },
      { id: 'delete', label: catalogText('global.delete'), isDestructive: true },
    ],
  });
  return answer === 'delete';
}
