import { useEffect, useLayoutEffect, useState } from 'react';
import { useIsCovered } from '../navigation/page';
import { isTyping } from './isTyping';

interface Typing {
  value: string;
  onChange: (text: string) => void;
  onFocus: () => void;
  onBlur: () => void;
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
  const isCovered = useIsCovered();
  // A link has led to another tab of the same page: nobody goes on typing here.
  useLayoutEffect(() => () => void (isCovered() || setEdit(undefined)), [isCovered]);
  // Nor if it has done so from a page above this one: then the focus doesn't come back with the field.
  // oxlint-disable-next-line react/set-state-in-effect -- where the focus has gone is known only now
  useEffect(() => void (isCovered() || isTyping() || setEdit(undefined)), [isCovered]);

  return {
    value: edit?.text ?? text,
    onChange: (typed) => setEdit({ from: edit?.from ?? text, text: typed }),
    onFocus: () => !isLocked && setEdit(edit ?? { from: text, text }),
    onBlur: end,
  };
}
