import { observer } from 'mobx-react-lite';
import { numberText } from './inputFilters';
import type { NumberDraft } from './numberDraft';
import styles from './NumberInput.module.css';
import { numberPad } from './numberPad';
import { TextInput } from './TextInput';

export interface NumberInputProps {
  draft: NumberDraft;
  label: string;
  unit?: string;
  size?: 'regular' | 'large';
  describedBy?: string;
  /** Called on Enter, after typing has ended. */
  onDone?: () => void;
  hasAutoFocus?: boolean;
  id?: string;
}

/** A number field as wide as its text. Not an `<input type="number">`, which misreads "21,5". */
export const NumberInput = observer(function NumberInput(props: NumberInputProps) {
  const { draft, label, unit, size = 'regular', describedBy, onDone, hasAutoFocus, id } = props;
  const { text, bound, rules, problem } = draft;
  const hasMinus = rules.min < 0;
  return (
    <label className={`${styles.frame} ${styles[size]}`} data-invalid={!!problem || undefined}>
      <TextInput
        className={styles.input}
        style={{ width: `${Math.max(text.length, 2) + 0.5}ch` }}
        value={text}
        onChange={(typed) => draft.type(typed)}
        onBlur={() => draft.endTyping()}
        onGiveUp={() => draft.dropTyping()}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          // `onDone` may close the page. The row that gets the focus back would then react to the same key.
          event.preventDefault();
          event.currentTarget.blur();
          onDone?.();
        }}
        autoFocus={hasAutoFocus}
        selectsAll
        filter={rules.isStrict ? undefined : numberText(rules.decimals, hasMinus)}
        inputMode={numberPad(rules.decimals, hasMinus)}
        enterKeyHint="done"
        autoComplete="off"
        readOnly={!bound.isEnabled}
        aria-label={label}
        aria-invalid={!!problem}
        aria-describedby={describedBy}
        data-testid={id}
      />
      {unit && <span className={styles.unit}>{unit}</span>}
    </label>
  );
});
