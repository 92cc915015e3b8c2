import { parseUrl } from './parseUrl';

/** The allowed schemes. Links also come from the cloud, and none may run code in the app. */
const allowedSchemes = ['http:', 'https:', 'tel:', 'mailto:', 'sms:', 'tg:', 'whatsapp:'];

const schemeOf = (link: string) => parseUrl(link)?.protocol ?? '';

export const isOutsideLink = (link: string) => allowedSchemes.includes(schemeOf(link));

/** Opens a web page in a new window, and a phone number or mail address in its program. */
export async function openInBrowser(link: string): Promise<boolean> {
  if (!isOutsideLink(link)) return false;
  if (!schemeOf(link).startsWith('http')) {
    location.assign(link);
    return true;
  }
  const openedWindow = window.open(link, '_blank');
  // Instead of "noopener", with which `window.open` returns null even if the browser allowed the window.
  if (openedWindow) openedWindow.opener = null;
  return openedWindow !== null;
}
