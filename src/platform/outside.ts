import { parseUrl } from './parseUrl';

/** The allowed schemes. Links also come from the cloud, and none may run code in the app. */
const schemes = ['http:', 'https:', 'tel:', 'mailto:', 'sms:', 'tg:', 'whatsapp:'];

const schemeOf = (link: string) => parseUrl(link)?.protocol ?? '';

export const isOutsideLink = (link: string) => schemes.includes(schemeOf(link));

/** Opens a web page in a new window, and a phone number or mail address in its program. */
export async function openInBrowser(link: string): Promise<boolean> {
  if (!isOutsideLink(link)) return false;
  if (!schemeOf(link).startsWith('http')) {
    location.assign(link);
    return true;
  }
  const opened = window.open(link, '_blank');
  // Instead of "noopener", with which `window.open` returns null even if the browser allowed the window.
  if (opened) opened.opener = null;
  return opened !== null;
}
