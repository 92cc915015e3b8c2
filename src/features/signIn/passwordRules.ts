import type { LoginMessage } from '../../core/auth/loginMessage';
import { translate } from '../../core/texts/translate';
import { type InputFilter, passwordCharacters } from '../../ui/fields/inputFilters';

export function passwordRules(): LoginMessage {
  return { title: translate('password.unfit'), details: translate('password.rules') };
}

/** Lets in only what a password may hold; tells after each edit whether it was all right. */
export function watchedPassword(tell: (isFine: boolean) => void): InputFilter {
  return (before, after) => {
    const kept = passwordCharacters(before, after);
    tell(kept === after && after.text.length <= 25);
    return kept;
  };
}
