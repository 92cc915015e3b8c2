import { uploadedFileAddress } from '../../../core/api/servers';

/** Where a plan's picture can be fetched. */
export const pictureAddress = (src: string): string =>
  uploadedFileAddress(src.split('/').map(encodeURIComponent).join('/'));
