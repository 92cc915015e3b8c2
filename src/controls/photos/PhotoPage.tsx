import { observer } from 'mobx-react-lite';
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { showAlert } from '../../ui/dialogs/showAlert';
import { useNavigator } from '../../ui/navigation/page';
import { shortDate } from '../fileNames';
import type { Photo, Photos } from './photos';
import styles from './photos.module.css';
import { Picture } from './Picture';

interface PhotoPageProps {
  photos: Photos;
  first: Photo;
  close: () => void;
}

/** A photo on the full screen; a swipe leads to the next or previous one. */
export default observer(function PhotoPage({ photos, first, close }: PhotoPageProps) {
  const navigator = useNavigator();
  const { all, source } = photos;
  const film = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState(() => all.findIndex(({ id }) => id === first.id));
  const at = Math.min(Math.max(place, 0), all.length - 1);
  const photo = all[at];

  // Keeps the photo in place when others are added or removed.
  const shown = useRef(first.id);
  const keepPlace = useEffectEvent(() => {
    const now = all.findIndex(({ id }) => id === shown.current);
    if (now < 0) shown.current = photo?.id ?? first.id;
    else film.current!.scrollTo({ left: now * film.current!.clientWidth, behavior: 'instant' });
  });
  useLayoutEffect(() => keepPlace(), [all]);
  const follow = ({ scrollLeft, clientWidth }: Element) => {
    const now = Math.round(scrollLeft / clientWidth);
    shown.current = all[now]?.id ?? shown.current;
    setPlace(now);
  };

  const remove = async (gone: Photo) => {
    const date = gone.time ? shortDate(gone.time) : gone.name;
    const answer = await showAlert(navigator, {
      title: catalogText('app.photoDeleteTitle'),
      text: catalogText('app.photoDeleteDescription', { date }),
      actions: [
        { id: 'cancel', label: catalogText('global.cancel') },
        { id: 'delete', label: catalogText('global.delete'), isDestructive: true },
      ],
    });
    if (answer !== 'delete') return;
    await photos.remove(gone);
    if (!photos.all.length) close();
  };
  return (
    <div className={styles.page}>
      <div ref={film} className={styles.film} data-sideways onScroll={({ currentTarget }) => follow(currentTarget)}>
        {all.map((one, index) => (
          <div key={one.id} className={styles.frame}>
            {Math.abs(index - at) <= 1 && <Picture photos={photos} photo={one} />}
          </div>
        ))}
      </div>
      <header className={styles.top}>
        <Button kind="round" icon="close" label={translate('Close')} onPress={close} id="photo.close" />
        {photo && <p>{photo.time ? shortDate(photo.time) : photo.name}</p>}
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
