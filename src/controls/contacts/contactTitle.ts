import { translate } from '../../core/texts/translate';
import type { Contact } from './contacts';

export const contactTitle = ({ name, slot }: Contact) => name || `${translate('Contact')} ${slot + 1}`;
