import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TextField, type TextFieldProps } from '../../ui/fields/TextField';
import styles from './Form.module.css';

/** A form element, by which browsers and password managers recognise the fields. */
export function Form({ children }: { children: ReactNode }) {
  return (
    <form className={styles.form} onSubmit={(event) => event.preventDefault()}>
      {children}
    </form>
  );
}

interface FieldProps extends Pick<TextFieldProps, 'placeholder' | 'kind' | 'autoComplete' | 'filter'> {
  id: string;
  name: 'email' | 'password' | 'passwordAgain';
  /** For the last field only: in the others, Enter leads to the next one. */
  onDone?: () => void;
}

/** All forms share the typed values. */
export const Field = observer(function Field({ name, onDone, ...fieldProps }: FieldProps) {
  const { login } = useApp();
  const onEnter = (input: HTMLInputElement) => {
    if (!onDone) return nextField(input)?.focus();
    input.blur();
    // On a phone, "Done" only hides the keyboard, which has covered the rest of the form.
    if (!matchMedia('(pointer: coarse)').matches) onDone();
  };
  return (
    <TextField
      {...fieldProps}
      value={login.fields[name]}
      onChange={(text) => login.setField(name, text)}
      enterKeyHint={onDone ? 'done' : 'next'}
      onEnter={onEnter}
    />
  );
});

export const EmailField = observer(function EmailField({ id, onDone }: Pick<FieldProps, 'id' | 'onDone'>) {
  return (
    <Field name="email" id={id} kind="email" placeholder={translate('login')} autoComplete="email" onDone={onDone} />
  );
});

function nextField(input: HTMLInputElement): HTMLInputElement | undefined {
  const inputs = [...(input.form?.querySelectorAll('input') ?? [])];
  return inputs[inputs.indexOf(input) + 1];
}

/** Places its children at both ends of a line. */
export function LinkRow({ children }: { children: ReactNode }) {
  return <div className={styles.ends}>{children}</div>;
}

export function Submit({ id, label, onPress }: { id: string; label: string; onPress: () => void }) {
  return (
    <div className={styles.submit}>
      <Button id={id} label={label} onPress={onPress} />
    </div>
  );
}
