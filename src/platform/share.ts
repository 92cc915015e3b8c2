/** Offers a link to other apps. Where the browser can't, it copies the link. Leaving the choice is no failure. */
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
