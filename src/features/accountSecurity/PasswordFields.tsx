import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { TextField } from '../../ui/fields/TextField';

export interface Passwords {
  old: string;
  wanted: string;
  repeated: string;
}

export const noPasswords: Passwords = { old: '', wanted: '', repeated: '' };

interface PasswordFieldsProps {
  passwords: Passwords;
  onChange: (passwords: Passwords) => void;
  look?: 'box' | 'row';
  isDisabled?: boolean;
}

export const PasswordFields = observer(function PasswordFields(props: PasswordFieldsProps) {
  const { passwords, onChange, look, isDisabled } = props;
  const field = (name: keyof Passwords, label: string, id: string) => (
    <TextField
      kind="password"
      label={label}
      placeholder={label}
      value={passwords[name]}
      onChange={(text) => onChange({ ...passwords, [name]: text })}
      autoComplete={name === 'old' ? 'current-password' : 'new-password'}
      look={look}
      isDisabled={isDisabled}
      id={`account.password.${id}`}
    />
  );
  return (
    <>
      {field('old', translate('Old password'), 'old')}
      {field('wanted', translate('New password'), 'new')}
      {field('repeated', translate('Confirm new password'), 'confirm')}
    </>
  );
});
