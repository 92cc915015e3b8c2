import type { Notices } from '../core/notices';
import { translate } from '../core/texts/translate';
import type { Platform } from '../platform/platform';

interface CopyServices {
  platform: Pick<Platform, 'copyText'>;
  notices: Notices;
}

/** Copies a text to the clipboard and confirms it. */
export async function copyAndTell({ platform, notices }: CopyServices, text: string, done = translate('Copied')) {
  try {
    await platform.copyText(text);
    notices.show({ title: done, tone: 'success' });
  } catch {
    notices.show({ title: translate('Not copied'), tone: 'error' });
  }
}
