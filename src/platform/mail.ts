import { downloadFile } from './chosenFiles';
import { openInBrowser } from './outside';

export interface Mail {
  to: string;
  subject?: string;
  text?: string;
  file?: File;
}

/** A mail that the user's own program opens with. */
export function mailLink({ to, subject, text }: Mail): string {
  const words = Object.entries({ subject, body: text }).filter(([, value]) => value);
  const query = words.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join('&');
  // An address from outside can't bring further recipients along.
  const address = encodeURIComponent(to).replaceAll('%40', '@');
  return `mailto:${address}${query && `?${query}`}`;
}

/** A link can't carry a file: it goes to the downloads, for the user to attach. */
export async function mailInBrowser(mail: Mail): Promise<boolean> {
  if (mail.file) await downloadFile(mail.file);
  return openInBrowser(mailLink(mail));
}
