/** Shares a link with other apps, or copies it if the browser can't share. Cancelling is no error. */
export async function shareInBrowser(link: string): Promise<'copied' | void> {
  if (!navigator.share) {
    await navigator.clipboard.writeText(link);
    return 'copied';
  }
  try {
    await navigator.share({ url: link });
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
  }
}
