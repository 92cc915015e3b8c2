import type { Notices } from '../core/notices';
import { translate } from '../core/texts/translate';
import type { Platform } from '../platform/platform';

interface CopyServices {
  platform: Pick<Platform, 'copyText'>;
  notices: Notices;
}

/** Copies a text to the clipboard and confirms it. */
export async function copyAndTell(
  { platform, notices }: CopyServices,
  text: string,
  confirmation = translate('Copied'),
) {
  try {
    await platform.copyText(text);
    notices.show({ title: confirmation, tone: 'success' });
  } catch {
    notices.show({ title: translate('Not copied'), tone: 'error' });
  }
}
