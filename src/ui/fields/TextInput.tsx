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
  /** Nobody goes on typing here, and the field wasn't left, or was by Escape: what is half typed isn't meant. */
  onGiveUp?: () => void;
  filter?: InputFilter;
  /** The tap that leads here selects the text, so that typing replaces it: whoever types 8 into "18" means 8, not 188. */
  selectsAll?: boolean;
  ref?: RefObject<HTMLInputElement | null>;
}

const keepAll: InputFilter = (_before, after) => after;

/** The bare input of all text fields: filters what is typed, and takes the focus only when its page stands still. */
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
  // A word that the phone's keyboard is still putting together stays as it is; outside only the filtered text is known.
  const [composed, setComposed] = useState<string>();

  const drop = useEffectEvent(() => {
    if (!hasFocus.current || isCovered()) return;
    hasFocus.current = false;
    onGiveUp?.();
  });
  // A link has led to another tab of the same page. Some browsers say only later that the field has lost the focus.
  useLayoutEffect(() => () => drop(), []);
  // If it has done so from a page above this one, the focus doesn't come back with the field.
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

  // A number that changes before anything is typed shows at once. The caret would stand behind it: 8 would make 208.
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
        // A word can end only after its field was left, or has gone out of sight.
        onCompositionEnd={() => (hasFocus.current && ref.current ? take(false) : setComposed(undefined))}
        onMouseDown={selectsAll ? keepSelection : undefined}
        // A press that moves on would carry the selected number off, into the field where it ends.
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
          // While another window or page is in front, the field keeps its place, and typing goes on later.
          if (!hasFocus.current || event.target === document.activeElement || isCovered()) return;
          hasFocus.current = false;
          onBlur?.(event);
        }}
      />
      {autoFocus && <FocusOnceSettled input={ref} />}
    </>
  );
}

/** The keyboard opens when the page has slid into place, and once only. */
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

/** WebKit drops what the focus has selected when the press that has brought it ends, wherever that is. */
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
