/*
 * Shows a camera's photos in a gallery and leaves listing, loading and watching them to the source
 * made by photoSource.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { PhotoGallery } from '../../../controls/photos/PhotoGallery';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { photoSource } from './photoFiles';

/** The photos of an old-cabinet camera. */
export default observer(function PhotosPage({ holder }: HolderProps) {
  const { platform, access } = useApp();
  // The initializer runs once per mount, so later renders pass the gallery the same source, bound
  // to the first render's holder and address.
  const [source] = useState(() => photoSource(holder, platform.http, access.address));
  return (
    <PageFrame bar={<TitleBar title={translate('Photos')} />}>
      <PhotoGallery source={source} objectName={holder.name} />
    </PageFrame>
  );
});
