import {
  type ComponentProps,
  type MouseEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useIsCovered, usePage } from '../navigation/page';
import type { Edit, InputFilter } from './inputFilters';

export interface TextInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'ref'> {
  value: string;
  onChange: (text: string) => void;
  /** Called if typing is abandoned: on Escape, or if the field is hidden or removed. The text must not be committed. */
  onGiveUp?: () => void;
  filter?: InputFilter;
  /** Selects the text on focus, so that typing replaces it: typing 8 into "18" gives 8, not 188. */
  selectsAll?: boolean;
  ref?: RefObject<HTMLInputElement | null>;
}

const keepAll: InputFilter = (_before, after) => after;

/** The `<input>` of all text fields. Filters its text, and delays `autoFocus` until the page has slid in. */
export function TextInput(props: TextInputProps) {
  const {
    value,
    onChange,
    onGiveUp,
    onFocus,
    onBlur,
    onKeyDown,
    filter = keepAll,
    selectsAll,
    autoFocus,
    ref: outerRef,
    ...input
  } = props;
  const ownRef = useRef<HTMLInputElement>(null);
  const ref = outerRef ?? ownRef;
  const isCovered = useIsCovered();
  const hasFocus = useRef(false);
  const replacesAll = useRef(false);
  const before = useRef<Edit>({ text: value, start: value.length, end: value.length });
  // The unfiltered text while the phone's keyboard composes a word. Only the filtered text is reported.
  const [composed, setComposed] = useState<string>();

  const drop = useEffectEvent(() => {
    if (!hasFocus.current || isCovered()) return;
    hasFocus.current = false;
    onGiveUp?.();
  });
  // For a link to another tab of the same page, which hides this field. Some browsers send `blur` only later.
  useLayoutEffect(() => () => drop(), []);
  // If the link was on a page above this one, the field comes back without the focus, and drops its text now.
  useEffect(() => {
    if (document.activeElement !== ref.current) drop();
  }, [ref]);
  useEffect(() => {
    const input = ref.current!;
    const remember = (event: Event) => {
      if (!(event as InputEvent).isComposing) before.current = read(input);
    };
    input.addEventListener('beforeinput', remember);
    input.addEventListener('compositionstart', remember);
    return () => {
      input.removeEventListener('beforeinput', remember);
      input.removeEventListener('compositionstart', remember);
    };
  }, [ref]);

  // Selects the value again if it changes before anything is typed. Otherwise typing 8 after "20" would give 208.
  useLayoutEffect(() => {
    if (replacesAll.current && ref.current === document.activeElement) ref.current!.select();
  }, [value, ref]);

  const take = (isComposing: boolean) => {
    replacesAll.current = false;
    const typed = read(ref.current!);
    const edit = filter(before.current, typed);
    setComposed(isComposing ? typed.text : undefined);
    if (!isComposing && edit.text !== typed.text) write(ref.current!, edit);
    if (edit.text !== value) onChange(edit.text);
  };

  return (
    <>
      <input
        {...input}
        ref={ref}
        value={composed ?? value}
        onChange={(event) => take((event.nativeEvent as InputEvent).isComposing)}
        // This may come only after the field has lost the focus or has been hidden.
        onCompositionEnd={() => (hasFocus.current && ref.current ? take(false) : setComposed(undefined))}
        onMouseDown={selectsAll ? keepSelection : undefined}
        // Otherwise the selected text could be dragged into another field.
        onDragStart={(event) => selectsAll && event.preventDefault()}
        onKeyDown={(event) => {
          onKeyDown?.(event);
          if (event.key !== 'Escape' || !onGiveUp) return;
          hasFocus.current = false;
          onGiveUp();
          event.currentTarget.blur();
        }}
        onFocus={(event) => {
          if (!hasFocus.current) {
            hasFocus.current = true;
            replacesAll.current = !!selectsAll;
            onFocus?.(event);
          }
          if (replacesAll.current) event.target.select();
        }}
        onBlur={(event) => {
          // While another window or page is in front, the field doesn't count as left, and typing can continue later.
          if (!hasFocus.current || event.target === document.activeElement || isCovered()) return;
          hasFocus.current = false;
          onBlur?.(event);
        }}
      />
      {autoFocus && <FocusOnceSettled input={ref} />}
    </>
  );
}

/** Focuses the input once, when the page has slid in. This opens the phone's keyboard. */
function FocusOnceSettled({ input }: { input: RefObject<HTMLInputElement | null> }) {
  const { isSettled } = usePage();
  const isDone = useRef(false);
  useEffect(() => {
    if (!isSettled || isDone.current) return;
    isDone.current = true;
    input.current?.focus();
  }, [isSettled, input]);
  return null;
}

/** Keeps the text selected that was selected on focus. WebKit would deselect it on `mouseup`, wherever that happens. */
function keepSelection({ currentTarget: input }: MouseEvent<HTMLInputElement>): void {
  if (input !== document.activeElement)
    document.addEventListener('mouseup', (event) => event.preventDefault(), { once: true });
}

function read({ value, selectionStart, selectionEnd }: HTMLInputElement): Edit {
  return { text: value, start: selectionStart ?? value.length, end: selectionEnd ?? value.length };
}

function write(input: HTMLInputElement, { text, start, end }: Edit): void {
  input.value = text;
  input.setSelectionRange(start, end);
}
