import { uploadedFileAddress } from '../../../core/api/servers';

export const pictureAddress = (src: string): string =>
  uploadedFileAddress(src.split('/').map(encodeURIComponent).join('/'));
