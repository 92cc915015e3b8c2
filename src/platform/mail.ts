import { downloadFile } from './chosenFiles';
import { openInBrowser } from './outside';

export interface Mail {
  to: string;
  subject?: string;
  text?: string;
  file?: File;
}

/** A "mailto:" link with everything except the file. */
export function mailLink({ to, subject, text }: Mail): string {
  const fields = Object.entries({ subject, body: text });
  const query = fields
    .map(([name, value]) => value && `${name}=${encodeURIComponent(value)}`)
    .filter(Boolean)
    .join('&');
  // Escaped, so that an address from outside can't add further recipients.
  const address = encodeURIComponent(to).replaceAll('%40', '@');
  return `mailto:${address}${query && `?${query}`}`;
}

/** A link can't carry a file, so the file is downloaded for the user to attach. */
export async function mailInBrowser(mail: Mail): Promise<boolean> {
  if (mail.file) await downloadFile(mail.file);
  return openInBrowser(mailLink(mail));
}
