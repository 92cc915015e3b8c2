import { useLock } from '../rows/ConnectionScope';
import { TextField, type TextFieldProps } from './TextField';
import { useTyping } from './useTyping';

interface CommittedFieldProps extends Omit<TextFieldProps, 'value' | 'onChange' | 'onFocus' | 'onBlur' | 'onEnter'> {
  text: string;
  onCommit: (text: string) => void;
  /** Refused texts are replaced by the last committed one. */
  accepts?: (text: string) => boolean;
}

/** A text field that commits its text only when typing has ended. */
export function CommittedField({ text, onCommit, accepts = () => true, ...field }: CommittedFieldProps) {
  const emptyEdit = { text: '', start: 0, end: 0 };
  const shownText = field.filter ? field.filter(emptyEdit, { text, start: 0, end: 0 }).text : text;
  const lock = useLock(field);
  // A text that is being typed outlasts a lock, such as while the controller synchronises.
  const typing = useTyping(shownText, false, (typed) => (lock ? lock.explain?.() : accepts(typed) && onCommit(typed)));
  // A locked field follows its value even while it has the focus.
  const onFocus = lock ? undefined : typing.onFocus;
  return <TextField {...field} {...typing} onFocus={onFocus} onEnter={(input) => input.blur()} />;
}
