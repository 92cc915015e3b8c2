/*
 * Supplies a gallery with a camera's photos: the names come from the record's config, the images
 * over HTTP from the server's uploaded files. A photo's name serves as its id too.
 */
import { reaction } from 'mobx';
import type { PhotoSource } from '../../../controls/photos/photos';
import { httpStatusFailure } from '../../../core/api/errors';
import { uploadedFileAddress } from '../../../core/api/old/uploadedFiles';
import { readJsonPath } from '../../../core/json/read';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import type { Http } from '../../../platform/http';

const downloadTimeout = 30_000;

/** The file names of a camera's photos. */
export const photoNames = ({ record }: ObjectHolder): string[] =>
  readJsonPath(['config', 'photos'], record.json, 'texts') ?? [];

export function photoSource(holder: ObjectHolder, http: Http, server: string): PhotoSource {
  return {
    list: async () => {
      // Reloading comes first, so the names are read from the record as it is afterwards.
      await holder.reload();
      return photoNames(holder).map((name) => ({ id: name, name }));
    },
    read: async ({ name }) => {
      const url = uploadedFileAddress(server, encodeURIComponent(name));
      const { status, body } = await http({ url, method: 'GET', signal: AbortSignal.timeout(downloadTimeout) });
      if (status !== 200) throw httpStatusFailure(status);
      return new Blob([await new Response(body).arrayBuffer()], { type: 'image/jpeg' });
    },
    // One joined string lets MobX compare by content: a new array with the same names causes no
    // call.
    follow: (change) => reaction(() => photoNames(holder).join('\n'), change),
  };
}
