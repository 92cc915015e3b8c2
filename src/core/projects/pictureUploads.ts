/** The picture uploads in flight, by project id. */
export type PictureUploads = Map<number, AbortController>;

/** The signal for a project's next upload. Aborts the previous one, which could otherwise finish last. */
export function replaceUpload(uploads: PictureUploads, projectId: number): AbortSignal {
  uploads.get(projectId)?.abort();
  const upload = new AbortController();
  uploads.set(projectId, upload);
  return upload.signal;
}
