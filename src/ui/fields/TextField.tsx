import { observer } from 'mobx-react-lite';
import { type ReactNode, useId, useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import { type Lockable, useLock } from '../rows/ConnectionScope';
import { emailText } from './inputFilters';
import styles from './TextField.module.css';
import { TextInput, type TextInputProps } from './TextInput';

type InputProp =
  | 'autoComplete'
  | 'autoFocus'
  | 'enterKeyHint'
  | 'filter'
  | 'inputMode'
  | 'name'
  | 'onBlur'
  | 'onChange'
  | 'onFocus'
  | 'onGiveUp'
  | 'selectsAll'
  | 'value';

export interface TextFieldProps extends Pick<TextInputProps, InputProp>, Lockable {
  label?: string;
  /** Also the accessible name if there is no label. A "row" shows "Not set" by default. */
  placeholder?: string;
  kind?: 'text' | 'phone' | 'email' | 'password';
  error?: string;
  /** "box" for a field on a page or card, "row" for one among the rows of a section. */
  look?: 'box' | 'row';
  trailing?: ReactNode;
  onEnter?: (input: HTMLInputElement) => void;
  id?: string;
}

const verbatimProps = { autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false };
const kindProps = {
  text: { type: 'text', autoCapitalize: 'sentences' },
  phone: { type: 'tel' },
  email: { type: 'text', inputMode: 'email', filter: emailText, ...verbatimProps },
  password: { type: 'password', ...verbatimProps },
} as const;

/** A field for one line of text. A password can be revealed. */
export const TextField = observer(function TextField({
  label,
  placeholder,
  kind = 'text',
  error,
  look = 'box',
  trailing,
  onEnter,
  id,
  needsConnection,
  isDisabled,
  whyNot,
  ...input
}: TextFieldProps) {
  const lock = useLock({ needsConnection, isDisabled, whyNot });
  const [isRevealed, setRevealed] = useState(false);
  const inputId = useId();
  const errorId = useId();
  return (
    <div className={`${styles.field} ${styles[look]}`} data-locked={!!lock || undefined}>
      {label && (
        <label className={styles.label} htmlFor={inputId}>
          {label}
        </label>
      )}
      <div className={styles.frame} onClick={lock?.explain}>
        <TextInput
          {...kindProps[kind]}
          {...(isRevealed && { type: 'text' })}
          {...input}
          id={inputId}
          className={styles.input}
          placeholder={placeholder ?? (look === 'row' ? translate('Not set') : undefined)}
          aria-label={label ? undefined : placeholder}
          aria-invalid={!!error}
          aria-describedby={error && errorId}
          aria-disabled={!!lock}
          readOnly={!!lock}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || !onEnter) return;
            // `onEnter` may close a dialog. The row that gets the focus back would then react to the same key.
            event.preventDefault();
            onEnter(event.currentTarget);
          }}
          data-testid={id}
        />
        {kind === 'password' && (
          <Button
            className={styles.eye!}
            data-testid={id && `${id}.reveal`}
            aria-label={catalogText(isRevealed ? 'app.hidePassword' : 'app.showPassword')}
            // If the field lost the focus, half a password would be taken for the whole.
            preventFocusOnPress
            onPress={() => setRevealed(!isRevealed)}
          >
            <Icon name={isRevealed ? 'qci-eye-closed' : 'qci-eye-open'} size={20} />
          </Button>
        )}
        {trailing}
      </div>
      {error && (
        <p className={styles.error} id={errorId} role="alert">
          {error}
        </p>
      )}
    </div>
  );
});
