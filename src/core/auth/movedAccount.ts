import { accountMoved } from '../api/errors';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { translate } from '../texts/translate';
import type { ServerMessage } from './messages';

/** Offers the new cabinet to a user whom the old one no longer lets in. */
export function movedMessage(): ServerMessage {
  return {
    id: 'va3-moved',
    kind: 'blocking',
    title: translate('Account migrated'),
    text: translate('Account migrated text'),
    button: translate('Account migrated go'),
  };
}

/** Offers the new cabinet to a user whom the old one still lets in. */
export function moveOfferMessage(): ServerMessage {
  return {
    id: 'va3-offer',
    kind: 'info',
    title: translate('VA3 offer'),
    text: translate('VA3 offer text'),
    button: translate('Account migrated go'),
  };
}

/** Tells users who have moved to the new cabinet, or are about to, that only the old one has let them in. */
export function stillInOldMessage(): ServerMessage {
  return {
    id: 'va3-not-open',
    kind: 'warning',
    title: translate('newCabinet.notOpen'),
    text: translate('newCabinet.notOpenText'),
  };
}

/** Welcomes a user who comes to the new cabinet for the first time. */
export function welcomeMessage(login: string): ServerMessage {
  return {
    id: `ze2-migrated:${login}`,
    kind: 'info',
    title: translate('VA3 welcome'),
    text: translate('VA3 welcome text'),
    isOnce: true,
  };
}

/** The new cabinet's address, if the old one says that the account may use it. */
export function offeredAddressIn({ va3_allowed: isOffered, va3_url: url }: JsonMap): string | undefined {
  if (isOffered !== true) return undefined;
  return typeof url === 'string' ? url : '';
}

/** The new cabinet's address from the refusal of a moved account. */
export function newAddressIn({ exceptions }: JsonMap): string {
  const entries = Array.isArray(exceptions) ? exceptions.filter(isJsonMap) : [];
  const exception = entries.find(({ code }) => Number(code) === accountMoved);
  return readJsonPath(['parameters', 'va3_url'], exception, 'text')?.trim() ?? '';
}
