import { observer } from 'mobx-react-lite';
import { bind } from '../../../core/bound';
import type { PhoneUser } from '../../../core/objects/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { limitText } from '../../../ui/fields/inputFilters';
import { TextField } from '../../../ui/fields/TextField';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { dialledNumber } from './phoneText';

interface PhoneUserFormProps {
  user: PhoneUser;
  onType: (typed: Partial<Pick<PhoneUser, 'name' | 'phone'>>) => void;
  /** Called when a field loses the focus. */
  onTyped?: () => void;
  /** Called when Escape drops the typed text. */
  onDrop?: () => void;
  onSwitch: (switched: Partial<PhoneUser>) => void;
}

const notices = [
  ['hasCalls', 'Voice notifications'],
  ['hasReports', 'Autoinfo notifications'],
  ['hasSecurityTexts', 'SMS on security'],
  ['hasTexts', 'SMS notifications'],
] as const;

const shortName = limitText({ characters: 32 });

/** The name and number of a phone user, and what the controller calls or texts about. */
export const PhoneUserForm = observer(function PhoneUserForm(props: PhoneUserFormProps) {
  const { user, onType, onTyped, onDrop, onSwitch } = props;
  const hearsNothing = notices.every(([flag]) => !user[flag]);
  return (
    <>
      <Section title={translate('User')} look="card">
        <TextField
          look="row"
          label={translate('User name')}
          value={user.name}
          onChange={(name) => onType({ name })}
          onBlur={onTyped}
          onGiveUp={onDrop}
          filter={shortName}
          autoComplete="off"
          id="phones.name"
        />
        <TextField
          look="row"
          kind="phone"
          label={translate('Phone number')}
          value={user.phone}
          onChange={(phone) => onType({ phone })}
          onFocus={() => !user.phone && onType({ phone: '+' })}
          onBlur={onTyped}
          onGiveUp={onDrop}
          filter={dialledNumber}
          autoComplete="tel"
          id="phones.phone"
        />
      </Section>
      <Section title={translate('Notifications')} look="card" footer={hearsNothing && translate('phones.hearsNothing')}>
        {notices.map(([flag, title]) => (
          <SwitchRow
            key={flag}
            title={translate(title)}
            bound={bind(
              () => user[flag],
              (isOn) => onSwitch({ [flag]: isOn }),
            )}
            id={`phones.${flag}`}
          />
        ))}
      </Section>
    </>
  );
});
