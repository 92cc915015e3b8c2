import { parseUrl } from './parseUrl';

/** Outside links come from the cloud too: none may run anything in the app. */
const schemes = ['http:', 'https:', 'tel:', 'mailto:', 'sms:', 'tg:', 'whatsapp:'];

const schemeOf = (link: string) => parseUrl(link)?.protocol ?? '';

export const isOutsideLink = (link: string) => schemes.includes(schemeOf(link));

/** Opens a link where it belongs: a page in a window of its own, a number or an address in its program. */
export async function openInBrowser(link: string): Promise<boolean> {
  if (!isOutsideLink(link)) return false;
  if (!schemeOf(link).startsWith('http')) {
    location.assign(link);
    return true;
  }
  const opened = window.open(link, '_blank');
  // Not "noopener" above: then nobody could tell whether the browser allowed the window.
  if (opened) opened.opener = null;
  return opened !== null;
}
