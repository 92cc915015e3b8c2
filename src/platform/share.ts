/** Offers a link to other apps, or copies it where the browser can't. Leaving the choice is no failure. */
export async function shareInBrowser(link: string): Promise<void> {
  if (!navigator.share) return navigator.clipboard.writeText(link);
  try {
    await navigator.share({ url: link });
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
  }
}
