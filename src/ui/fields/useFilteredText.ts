import { type RefObject, useEffect, useRef, useState } from 'react';
import type { Edit, InputFilter } from './inputFilters';

interface FilteredText {
  /** The text to show in the input. */
  shownText: string;
  /** Filters and reports the input's text. Called after each change. */
  filterInput: (isComposing: boolean) => void;
  /** Shows the reported text again. */
  dropComposedText: () => void;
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
  const previousEdit = useRef<Edit>({ text: value, start: value.length, end: value.length });
  const [composedText, setComposedText] = useState<string>();

  useEffect(() => {
    const element = input.current!;
    const rememberEdit = (event: Event) => {
      if (!(event as InputEvent).isComposing) previousEdit.current = readEdit(element);
    };
    element.addEventListener('beforeinput', rememberEdit);
    element.addEventListener('compositionstart', rememberEdit);
    return () => {
      element.removeEventListener('beforeinput', rememberEdit);
      element.removeEventListener('compositionstart', rememberEdit);
    };
  }, [input]);

  return {
    shownText: composedText ?? value,
    filterInput: (isComposing) => {
      const typedEdit = readEdit(input.current!);
      const filteredEdit = filter(previousEdit.current, typedEdit);
      setComposedText(isComposing ? typedEdit.text : undefined);
      if (!isComposing && filteredEdit.text !== typedEdit.text) writeEdit(input.current!, filteredEdit);
      if (filteredEdit.text !== value) onChange(filteredEdit.text);
    },
    dropComposedText: () => setComposedText(undefined),
  };
}

function readEdit({ value, selectionStart, selectionEnd }: HTMLInputElement): Edit {
  return { text: value, start: selectionStart ?? value.length, end: selectionEnd ?? value.length };
}

function writeEdit(input: HTMLInputElement, { text, start, end }: Edit): void {
  input.value = text;
  input.setSelectionRange(start, end);
}
