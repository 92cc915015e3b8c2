import { refuseOld } from '../answers';
import type { Cloud } from '../cloud';

/** Picture uploads to the old cabinet. Anyone can read an uploaded picture by its name. */
export function uploads(cloud: Cloud) {
  const pictures = new Map<string, Blob>();
  cloud.oldCabinet(
    'upload/image',
    [],
    ({ file }) => {
      if (!file?.size) return refuseOld('malformed');
      const id = pictures.size + 1;
      const name = `${id}-${file instanceof File ? file.name : 'picture'}`;
      pictures.set(name, file);
      return { id_image: id, path_with_file: name };
    },
    { file: true },
  );
  cloud.file('uploads/:name', ({ names }) => {
    const picture = pictures.get(decodeURIComponent(names.name ?? ''));
    return new Response(picture ?? 'Not found', { status: picture ? 200 : 404 });
  });
}
