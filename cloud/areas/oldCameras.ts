import { isKind } from '../../src/core/model/old/kinds';
import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';
import { gatePhotos } from '../media';

const shotTime = 3000;

/** Photo cameras of the old cabinet. A camera's record lists the file names of its photos. */
export function oldCameras(cloud: Cloud) {
  cloud.oldCabinet(
    'task/photo_from_3x_camera',
    ({ user: { oldHome }, params: { id_object: id, token, ...unknownParams } }) => {
      const camera = oldHome.objects.get(Number(id))?.json;
      if (!token || Object.keys(unknownParams).length) return refuseOld('malformed');
      if (!camera || !isKind({ json: camera }, 'camera')) return refuseOld('notFound');
      setTimeout(() => {
        const photos = (camera.config as { photos?: string[] }).photos ?? [];
        oldHome.set(Number(id), 'config.photos', [`gate-${photos.length + 1}.jpg`, ...photos]);
      }, shotTime);
      return {};
    },
  );
  cloud.file('uploads/gate-:id.jpg', ({ id }) => {
    const photo = gatePhotos[(id - 1) % gatePhotos.length];
    return new Response(photo, { headers: { 'content-type': 'image/jpeg' } });
  });
}
