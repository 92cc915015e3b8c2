/*
 * Connects the photo gallery to the files stored for an object. PhotosTab creates the source, and
 * the gallery lists, reads, removes and follows photos through it.
 */
import { reaction } from 'mobx';
import { useState } from 'react';
import { PhotoGallery } from '../../../controls/photos/PhotoGallery';
import type { PhotoSource } from '../../../controls/photos/photos';
import { DeviceFiles } from '../../../core/api/deviceFiles';
import type { NewCabinetClient } from '../../../core/api/newCabinet';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { useApp } from '../../../ui/appContext';
import type { TabProps } from '../contents';

export default function PhotosTab({ object }: TabProps) {
  const { newCabinet } = useApp();
  // The initializer runs once, so the gallery keeps the same source across renders.
  const [source] = useState(() => photosOf(object, newCabinet));
  return <PhotoGallery source={source} objectName={object.name} />;
}

function photosOf(object: CloudObject, newCabinet: NewCabinetClient): PhotoSource {
  const files = new DeviceFiles(newCabinet);
  // Creation times are in seconds and Date expects milliseconds: 60 becomes 60000.
  return {
    list: async () =>
      (await files.list(object.id, 'photos')).map(({ id, name, createdAt }) => ({
        id,
        name,
        time: new Date(createdAt * 1000),
      })),
    read: async ({ id }) => new Blob([await files.download(object.id, 'photos', Number(id))], { type: 'image/jpeg' }),
    remove: ({ id }) => files.delete(object.id, 'photos', Number(id)),
    // Calls change when a pending shot ends, not when it starts. The returned function stops the
    // reaction.
    follow: (change) =>
      reaction(
        () => object.isPathPending('camera.shot'),
        (isShooting) => isShooting || change(),
      ),
  };
}
