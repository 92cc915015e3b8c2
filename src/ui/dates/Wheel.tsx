import { type KeyboardEvent, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { TextInput } from '../fields/TextInput';
import { useTyping } from '../fields/useTyping';
import { slide } from '../motion/slide';
import styles from './Wheel.module.css';

interface WheelProps {
  /** For screen readers. */
  label: string;
  texts: readonly string[];
  /** The chosen row, or −1 if none is. */
  index: number;
  onTurn: (index: number) => void;
  /** A fixed text beside the rows. */
  unit?: string;
  /** Whether a tap on the chosen row opens the keyboard, for a wheel with many numbers. */
  hasField?: boolean;
  id?: string;
}

/** How many rows the keys "Page up" and "Page down" turn a wheel by. */
const pageLength = 5;
const typingPause = 1000;

/** A column of rows that is turned by dragging, mouse wheel, tap, arrow keys or typing the start of a row. */
export function Wheel({ label, texts, index, onTurn, unit, hasField, id }: WheelProps) {
  const turnTo = (row: number) => {
    if (row !== index && row in texts) onTurn(row);
  };
  const { wheel, rowHeight, followScroll } = useWheelScroll(index, texts.length, turnTo);
  const findTypedRow = useTypedRow(texts);

  const turnByKey = (event: KeyboardEvent) => {
    const row = rowForKey(event.key, index, texts.length) ?? findTypedRow(event);
    if (row === undefined) return;
    event.preventDefault();
    turnTo(row);
  };

  return (
    <div className={styles.column}>
      <div
        ref={wheel}
        className={styles.wheel}
        role="spinbutton"
        tabIndex={0}
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={texts.length - 1}
        aria-valuenow={index}
        aria-valuetext={texts[index] ?? ''}
        onScroll={followScroll}
        onKeyDown={turnByKey}
        onClick={({ clientY }) => {
          const { top, height } = wheel.current!.getBoundingClientRect();
          turnTo(Math.max(index, 0) + Math.round((clientY - top - height / 2) / rowHeight()));
        }}
        data-testid={id}
      >
        <div aria-hidden="true" style={{ '--letters': Math.max(...texts.map((text) => text.length)) }}>
          {texts.map((text) => (
            <div key={text} className={styles.row}>
              {text}
            </div>
          ))}
        </div>
        {hasField && (
          <RowField
            label={label}
            text={texts[index] ?? ''}
            onType={(text) => turnTo(texts.indexOf(text))}
            id={id && `${id}.field`}
          />
        )}
      </div>
      {unit && <span className={styles.unit}>{unit}</span>}
    </div>
  );
}

interface RowFieldProps {
  label: string;
  text: string;
  onType: (text: string) => void;
  id?: string;
}

/** The field over the chosen row. It is invisible until it has the focus, and turns the wheel along with the rows. */
function RowField({ label, text, onType, id }: RowFieldProps) {
  const typing = useTyping(text, false, onType);
  return (
    <TextInput
      {...typing}
      className={styles.field}
      inputMode="numeric"
      enterKeyHint="done"
      autoComplete="off"
      selectsAll
      tabIndex={-1}
      aria-label={label}
      onClick={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        // The wheel has keys of its own.
        event.stopPropagation();
        if (event.key === 'Enter') event.currentTarget.blur();
      }}
      data-testid={id}
    />
  );
}

/** Wheels side by side, with a band behind the chosen rows. */
export function Wheels({ children }: { children: ReactNode }) {
  return <div className={styles.wheels}>{children}</div>;
}

/** Scrolls the wheel to its chosen row. `followScroll` turns the wheel to the row that the user has scrolled to. */
function useWheelScroll(index: number, count: number, turnTo: (row: number) => void) {
  const wheel = useRef<HTMLDivElement>(null);
  const reachedRow = useRef<number>(undefined);
  const rowHeight = () => (wheel.current!.firstElementChild as HTMLElement).offsetHeight / count;
  const currentRowHeight = useEffectEvent(rowHeight);

  // Scrolls only for changes from outside: a row that the user has scrolled to is in place already, or passed.
  useLayoutEffect(() => {
    if (reachedRow.current === index) return;
    const element = wheel.current!;
    const oldTop = element.scrollTop;
    element.scrollTop = index * currentRowHeight();
    const animation = reachedRow.current !== undefined && slide(element.firstElementChild!, element.scrollTop - oldTop);
    // Without a chosen row the wheel stands at its first one, which scrolling there must not choose.
    reachedRow.current = Math.max(index, 0);
    if (!animation) return;
    animation.effect!.updateTiming({ delay: 50, easing: 'ease-in', fill: 'backwards' });
    // Scroll snapping would pull the wheel along with the sliding rows.
    element.style.scrollSnapType = 'none';
    animation.onfinish = () => {
      element.style.scrollSnapType = '';
    };
  }, [index]);

  // A hidden wheel loses its scroll position, so the next layout sets it again.
  useLayoutEffect(
    () => () => {
      reachedRow.current = undefined;
    },
    [],
  );

  const followScroll = () => {
    const row = Math.round(wheel.current!.scrollTop / rowHeight());
    if (row === reachedRow.current) return;
    reachedRow.current = row;
    // Another wheel that scrolls in the same frame has to add its change to this one.
    flushSync(() => turnTo(row));
  };
  return { wheel, rowHeight, followScroll };
}

/** Finds the row that begins with the letters or digits typed so far. */
function useTypedRow(texts: readonly string[]): (event: KeyboardEvent) => number | undefined {
  const typed = useRef({ text: '', time: 0 });
  return ({ key, timeStamp, ctrlKey, metaKey, altKey }) => {
    if (key.length !== 1 || key === ' ' || ctrlKey || metaKey || altKey) return undefined;
    const text = (timeStamp - typed.current.time < typingPause ? typed.current.text : '') + key.toLowerCase();
    typed.current = { text, time: timeStamp };
    const equalRow = texts.findIndex((row) => row !== '' && Number(row) === Number(text));
    return equalRow >= 0 ? equalRow : texts.findIndex((row) => row.toLowerCase().startsWith(text));
  };
}

/** Returns the row that a key turns to. "Up" leads to the next row. */
function rowForKey(key: string, index: number, count: number): number | undefined {
  const last = count - 1;
  const rows: Record<string, number> = {
    ArrowUp: index + 1,
    ArrowDown: index - 1,
    PageUp: Math.min(index + pageLength, last),
    PageDown: Math.max(index - pageLength, 0),
    Home: 0,
    End: last,
  };
  return rows[key];
}
