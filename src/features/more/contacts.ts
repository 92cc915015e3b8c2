import { copyAndTell } from '../../controls/copyAndTell';
import type { App } from '../../core/app';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';

/** Contacts come from the catalog, so their links are restricted to these protocols. */
const isContact = (link: string) => /^(https?|tel|mailto):/i.test(link);

/** What a tap on a contact does; undefined without a target, or if the app doesn't know the action. */
export function contactAction(
  app: Pick<App, 'platform' | 'notices'>,
  action: string,
  target: string | undefined,
): (() => unknown) | undefined {
  const { platform } = app;
  const address = target && withSite(target);
  if (!address) return undefined;
  switch (action) {
    case 'call':
      return () => platform.openOutside(`tel:${address}`);
    case 'mail':
      return () => platform.composeMail({ to: address });
    case 'copy':
      return () => copyAndTell(app, address, translate('E-mail сopied'));
    case 'url':
    case 'external-url':
      return isContact(address) ? () => platform.openOutside(address) : undefined;
    default:
      return undefined;
  }
}

/** Replaces "{site}" by the maker's website; undefined if the build has none. */
function withSite(target: string): string | undefined {
  if (!target.includes('{site}')) return target;
  const { site } = buildSettings;
  return site && target.replaceAll('https://{site}', site).replaceAll('{site}', new URL(site).host);
}
