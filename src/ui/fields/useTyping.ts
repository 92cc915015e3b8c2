import { useState } from 'react';

interface Typing {
  value: string;
  onChange: (text: string) => void;
  onFocus: () => void;
  onBlur: () => void;
  onGiveUp: () => void;
}

/**
 * What a field shows whose text is taken only when typing has ended: by leaving the field, or going back.
 * Whoever is called away in the middle of "22", or is shown an event, doesn't mean 2.
 * While the field has the focus, news from outside don't disturb the typing.
 */
export function useTyping(text: string, isLocked: boolean, onEnd: (text: string) => void): Typing {
  const [edit, setEdit] = useState<{ from: string; text: string }>();
  if (isLocked && edit) setEdit(undefined);

  const end = () => {
    setEdit(undefined);
    if (edit && edit.text !== edit.from) onEnd(edit.text);
  };

  return {
    value: edit?.text ?? text,
    onChange: (typed) => setEdit({ from: edit?.from ?? text, text: typed }),
    onFocus: () => !isLocked && setEdit(edit ?? { from: text, text }),
    onBlur: end,
    onGiveUp: () => setEdit(undefined),
  };
}
