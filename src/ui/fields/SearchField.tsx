import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { Button as Pressable } from 'react-aria-components/Button';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { Icon } from '../icons/Icon';
import styles from './SearchField.module.css';
import { TextInput } from './TextInput';

interface SearchFieldProps {
  initialText?: string;
  placeholder?: string;
  onChange?: (text: string) => void;
  /** Called on Enter, and with an empty text on clearing. */
  onSubmit?: (text: string) => void;
  autoFocus?: boolean;
  id?: string;
}

/** The search field above lists. Any text in it can be cleared by its button or by "Cancel". */
export const SearchField = observer(function SearchField(props: SearchFieldProps) {
  const { initialText = '', placeholder = translate('Search'), onChange, onSubmit, autoFocus, id } = props;
  const input = useRef<HTMLInputElement>(null);
  const [text, setText] = useState(initialText);
  const changeText = (newText: string) => {
    setText(newText);
    onChange?.(newText);
  };
  const clear = () => {
    changeText('');
    onSubmit?.('');
  };
  return (
    <search className={styles.search} data-filled={!!text || undefined}>
      <div className={styles.box}>
        <Icon name="search" size={20} />
        <TextInput
          ref={input}
          className={styles.input}
          value={text}
          onChange={changeText}
          placeholder={placeholder}
          aria-label={placeholder}
          autoFocus={autoFocus}
          enterKeyHint={onSubmit ? 'search' : 'done'}
          autoCorrect="off"
          onKeyDown={(event) => {
            if (event.key === 'Enter') {
              onSubmit?.(text);
              event.currentTarget.blur();
            }
            if (event.key === 'Escape' && text) {
              event.preventDefault();
              clear();
            }
          }}
          data-testid={id}
        />
        {text && (
          <Pressable
            className={styles.clear!}
            aria-label={translate('lists.clearSearch')}
            onPress={() => {
              clear();
              input.current?.focus();
            }}
          >
            <Icon name="qelvo-icon-circle-xmark" size={20} />
          </Pressable>
        )}
      </div>
      <div className={styles.cancel} inert={!text}>
        <Button kind="text" label={translate('Cancel')} onPress={clear} />
      </div>
    </search>
  );
});
