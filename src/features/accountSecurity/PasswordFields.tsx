import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { TextField } from '../../ui/fields/TextField';

export interface Passwords {
  oldPassword: string;
  newPassword: string;
  repeatedPassword: string;
}

export const noPasswords: Passwords = { oldPassword: '', newPassword: '', repeatedPassword: '' };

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
      autoComplete={name === 'oldPassword' ? 'current-password' : 'new-password'}
      look={look}
      isDisabled={isDisabled}
      id={`account.password.${id}`}
    />
  );
  return (
    <>
      {field('oldPassword', translate('Old password'), 'old')}
      {field('newPassword', translate('New password'), 'new')}
      {field('repeatedPassword', translate('Confirm new password'), 'confirm')}
    </>
  );
});
