import {
  type ComponentProps,
  type MouseEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { useIsCovered, usePage } from '../navigation/page';
import type { InputFilter } from './inputFilters';
import { useFilteredText } from './useFilteredText';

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

/** The `<input>` of all text fields. Filters its text, and delays `autoFocus` until the page has slid in. */
export function TextInput(props: TextInputProps) {
  const {
    value,
    onChange,
    onGiveUp,
    onFocus,
    onBlur,
    onKeyDown,
    filter,
    selectsAll,
    autoFocus,
    ref: outerRef,
    ...input
  } = props;
  const ownRef = useRef<HTMLInputElement>(null);
  const ref = outerRef ?? ownRef;
  const isCovered = useIsCovered();
  const { shownText, filterInput, dropComposedText } = useFilteredText(ref, value, onChange, filter);
  // "ready" from the focus to the first change, then "typing" until the text is committed or given up.
  const phase = useRef<'idle' | 'ready' | 'typing'>('idle');

  const endTyping = (report?: () => void) => {
    // Typing can continue when the page above has closed.
    if (phase.current === 'idle' || isCovered()) return;
    phase.current = 'idle';
    report?.();
  };
  const giveUp = useEffectEvent(() => endTyping(onGiveUp));
  // For a link to another tab of the same page, which hides this field. Some browsers send `blur` only later.
  useLayoutEffect(() => () => giveUp(), []);
  // If the link was on a page above this one, the field comes back without the focus, and drops its text now.
  useEffect(() => {
    if (document.activeElement !== ref.current) giveUp();
  }, [ref]);

  const selectAll = () => {
    if (selectsAll && phase.current === 'ready' && ref.current === document.activeElement) ref.current!.select();
  };
  const selectAgain = useEffectEvent(selectAll);
  // The value can change before anything is typed. If it weren't selected again, typing 8 after "20" would give 208.
  useLayoutEffect(() => selectAgain(), [value]);

  return (
    <>
      <input
        {...input}
        ref={ref}
        value={shownText}
        onChange={(event) => {
          if (phase.current === 'ready') phase.current = 'typing';
          filterInput((event.nativeEvent as InputEvent).isComposing);
        }}
        // This may come only after the field has lost the focus or has been hidden.
        onCompositionEnd={() => (phase.current !== 'idle' && ref.current ? filterInput(false) : dropComposedText())}
        onMouseDown={selectsAll ? keepSelection : undefined}
        // Otherwise the selected text could be dragged into another field.
        onDragStart={(event) => selectsAll && event.preventDefault()}
        onKeyDown={(event) => {
          onKeyDown?.(event);
          if (event.key !== 'Escape' || !onGiveUp) return;
          endTyping(onGiveUp);
          event.currentTarget.blur();
        }}
        onFocus={(event) => {
          if (phase.current === 'idle') {
            phase.current = 'ready';
            onFocus?.(event);
          }
          selectAll();
        }}
        // While another window is in front, the field stays the active element, and typing can continue later.
        onBlur={(event) => event.target !== document.activeElement && endTyping(() => onBlur?.(event))}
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
