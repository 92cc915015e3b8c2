import { uploadedFileAddress } from '../../../core/api/old/uploadedFiles';

/** Where the picture of a plan can be fetched from this server. */
export const pictureAddress = (server: string, src: string): string =>
  uploadedFileAddress(server, src.split('/').map(encodeURIComponent).join('/'));
