import { type RefObject, useEffect, useRef, useState } from 'react';
import type { Edit, InputFilter } from './inputFilters';

interface FilteredText {
  /** The text to show in the input. */
  shown: string;
  /** Filters and reports the input's text. Called after each change. */
  take: (isComposing: boolean) => void;
  /** Shows the reported text again. */
  dropComposed: () => void;
}

/**
 * Filters the text that is typed into an input. While the phone's keyboard composes a word, the input shows the
 * unfiltered text, since a change would break the word. Only the filtered text is reported.
 */
export function useFilteredText(
  input: RefObject<HTMLInputElement | null>,
  value: string,
  onChange: (text: string) => void,
  filter: InputFilter = (_before, after) => after,
): FilteredText {
  const before = useRef<Edit>({ text: value, start: value.length, end: value.length });
  const [composed, setComposed] = useState<string>();

  useEffect(() => {
    const element = input.current!;
    const remember = (event: Event) => {
      if (!(event as InputEvent).isComposing) before.current = read(element);
    };
    element.addEventListener('beforeinput', remember);
    element.addEventListener('compositionstart', remember);
    return () => {
      element.removeEventListener('beforeinput', remember);
      element.removeEventListener('compositionstart', remember);
    };
  }, [input]);

  return {
    shown: composed ?? value,
    take: (isComposing) => {
      const typed = read(input.current!);
      const edit = filter(before.current, typed);
      setComposed(isComposing ? typed.text : undefined);
      if (!isComposing && edit.text !== typed.text) write(input.current!, edit);
      if (edit.text !== value) onChange(edit.text);
    },
    dropComposed: () => setComposed(undefined),
  };
}

function read({ value, selectionStart, selectionEnd }: HTMLInputElement): Edit {
  return { text: value, start: selectionStart ?? value.length, end: selectionEnd ?? value.length };
}

function write(input: HTMLInputElement, { text, start, end }: Edit): void {
  input.value = text;
  input.setSelectionRange(start, end);
}
