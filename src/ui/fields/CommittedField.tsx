import { useLock } from '../rows/ConnectionScope';
import { TextField, type TextFieldProps } from './TextField';
import { useTyping } from './useTyping';

interface CommittedFieldProps extends Omit<TextFieldProps, 'value' | 'onChange' | 'onFocus' | 'onBlur' | 'onEnter'> {
  text: string;
  onCommit: (text: string) => void;
  /** A text that it refuses gives way to the last one. */
  accepts?: (text: string) => boolean;
}

/** Hands its text over once, when typing has ended. */
export function CommittedField({ text, onCommit, accepts = () => true, ...field }: CommittedFieldProps) {
  const nothing = { text: '', start: 0, end: 0 };
  const shown = field.filter ? field.filter(nothing, { text, start: 0, end: 0 }).text : text;
  const typing = useTyping(shown, !!useLock(field), (typed) => accepts(typed) && onCommit(typed));
  return <TextField {...field} {...typing} onEnter={(input) => input.blur()} />;
}
