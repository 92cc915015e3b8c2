import { observer } from 'mobx-react-lite';
import { bind } from '../../../core/bound';
import type { PhoneUser } from '../../../core/objects/old/phoneUsers';
import { translate } from '../../../core/texts/translate';
import { limitText } from '../../../ui/fields/inputFilters';
import { TextField, type TextFieldProps } from '../../../ui/fields/TextField';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { dialledNumber } from './phoneText';

type Typing = Pick<TextFieldProps, 'value' | 'onChange' | 'onFocus' | 'onBlur' | 'onGiveUp'>;

interface PhoneUserFormProps {
  user: PhoneUser;
  name: Typing;
  phone: Typing;
  onSwitch: (switched: Partial<PhoneUser>) => void;
}

const noticeFlags = [
  ['hasCalls', 'Voice notifications'],
  ['hasReports', 'Autoinfo notifications'],
  ['hasSecurityTexts', 'SMS on security'],
  ['hasTexts', 'SMS notifications'],
] as const;

const limitName = limitText({ characters: 32 });

/** The name and number of a phone user, and what the controller calls or texts about. */
export const PhoneUserForm = observer(function PhoneUserForm(props: PhoneUserFormProps) {
  const { user, name, phone, onSwitch } = props;
  const getsNothing = noticeFlags.every(([flag]) => !user[flag]);
  return (
    <>
      <Section title={translate('User')} look="card">
        <TextField
          look="row"
          label={translate('User name')}
          {...name}
          filter={limitName}
          onEnter={(input) => input.blur()}
          autoComplete="off"
          id="phones.name"
        />
        <TextField
          look="row"
          kind="phone"
          label={translate('Phone number')}
          {...phone}
          onFocus={(event) => {
            phone.onFocus?.(event);
            if (!phone.value) phone.onChange('+');
          }}
          filter={dialledNumber}
          onEnter={(input) => input.blur()}
          autoComplete="tel"
          id="phones.phone"
        />
      </Section>
      <Section title={translate('Notifications')} look="card" footer={getsNothing && translate('phones.hearsNothing')}>
        {noticeFlags.map(([flag, title]) => (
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
