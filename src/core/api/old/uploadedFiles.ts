import { joinAddress } from '../servers';

/** Where a file uploaded to this server of the old cabinet can be fetched. */
export function uploadedFileAddress(server: string, fileName: string): string {
  const fileServer = server.replace('qelvo4api.', 'qelvo4.').replace('api.', 'static.');
  return joinAddress(fileServer, `uploads/${fileName}`);
}
