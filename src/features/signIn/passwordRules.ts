import { fitsPassword, longestPassword } from '../../core/auth/credentials';
import type { LoginMessage } from '../../core/auth/loginMessage';
import { translate } from '../../core/texts/translate';
import type { InputFilter } from '../../ui/fields/inputFilters';

export function passwordRules(): LoginMessage {
  return { title: translate('password.unfit'), details: translate('password.rules') };
}

/** Rejects characters that a password can't contain. */
export const passwordFilter: InputFilter = (before, after) => (fitsPassword(after.text) ? after : before);

/** Like `passwordFilter`, but also reports whether each edit was valid. */
export function watchedPassword(onEdit: (isFine: boolean) => void): InputFilter {
  return (before, after) => {
    onEdit(fitsPassword(after.text) && after.text.length <= longestPassword);
    return passwordFilter(before, after);
  };
}
