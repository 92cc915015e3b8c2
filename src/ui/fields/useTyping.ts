import { useState } from 'react';

interface Typing {
  value: string;
  onChange: (text: string) => void;
  onFocus: () => void;
  onBlur: () => void;
  onGiveUp: () => void;
}

/**
 * For a field that commits its text only when the user leaves it or goes back: if the app is hidden in the middle of
 * typing "22", 2 must not be committed. While the field has the focus, changes from elsewhere don't replace its text.
 */
export function useTyping(text: string, isLocked: boolean, onEnd: (text: string) => void): Typing {
  const [edit, setEdit] = useState<{ oldText: string; text: string }>();
  if (isLocked && edit) setEdit(undefined);

  const endEdit = () => {
    setEdit(undefined);
    if (edit && edit.text !== edit.oldText) onEnd(edit.text);
  };

  return {
    value: edit?.text ?? text,
    onChange: (typed) => setEdit({ oldText: edit?.oldText ?? text, text: typed }),
    onFocus: () => !isLocked && setEdit(edit ?? { oldText: text, text }),
    onBlur: endEdit,
    onGiveUp: () => setEdit(undefined),
  };
}
