import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import type { Photo, Photos } from './photos';
import styles from './photos.module.css';

interface PictureProps {
  photos: Photos;
  photo: Photo;
  /** Called once the photo has loaded, or failed to. */
  onLoaded?: () => void;
}

/** A photo, once it has loaded. Its object URL is revoked on unmount. */
export const Picture = observer(function Picture({ photos, photo, onLoaded }: PictureProps) {
  const [imageUrl, setImageUrl] = useState<string>();
  const [hasFailed, setFailed] = useState(false);
  // Each loaded list has new objects for the same photos.
  const read = useEffectEvent(() => photos.read(photo).finally(onLoaded));
  useEffect(() => {
    let isStale = false;
    let objectUrl = '';
    read().then(
      (file) => {
        if (isStale) return;
        objectUrl = URL.createObjectURL(file);
        setImageUrl(objectUrl);
      },
      () => isStale || setFailed(true),
    );
    return () => {
      isStale = true;
      if (objectUrl) URL.revokeObjectURL(objectUrl);
    };
  }, [photos, photo.id]);
  if (hasFailed)
    return (
      <span className={styles.coming} role="img" aria-label={photo.name}>
        <Icon name="qci-photo-camera" size={32} />
      </span>
    );
  if (!imageUrl) return <span className={styles.coming}>{translate('loading..')}</span>;
  return <img src={imageUrl} alt={photo.name} onError={() => setFailed(true)} />;
});
