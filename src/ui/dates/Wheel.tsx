import { type KeyboardEvent, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react';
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
  id?: string;
}

const rowsOnShow = 5;
const typingPause = 1000;

/** A column of rows that is turned by dragging, mouse wheel, tap, arrow keys or typing the start of a row. */
export function Wheel({ label, texts, index, onTurn, unit, id }: WheelProps) {
  const box = useRef<HTMLDivElement>(null);
  const reached = useRef<number>(undefined);
  const typed = useRef({ text: '', time: 0 });
  const rowHeight = () => (box.current!.firstElementChild as HTMLElement).offsetHeight / texts.length;
  const heightNow = useEffectEvent(rowHeight);
  const turn = (next: number) => {
    if (next !== index && next in texts) onTurn(next);
  };

  // Scrolls only for changes from outside: a row that the user has scrolled to is in place already, or passed.
  useLayoutEffect(() => {
    if (reached.current === index) return;
    const wheel = box.current!;
    const from = wheel.scrollTop;
    wheel.scrollTop = index * heightNow();
    const sliding = reached.current !== undefined && slide(wheel.firstElementChild!, wheel.scrollTop - from);
    reached.current = index;
    if (!sliding) return;
    // Scroll snapping would pull the wheel along with the sliding rows.
    wheel.style.scrollSnapType = 'none';
    sliding.onfinish = () => {
      wheel.style.scrollSnapType = '';
    };
  }, [index]);

  // A hidden wheel loses its scroll position, so the next layout sets it again.
  useLayoutEffect(
    () => () => {
      reached.current = undefined;
    },
    [],
  );

  const follow = () => {
    const next = Math.round(box.current!.scrollTop / rowHeight());
    if (next === reached.current) return;
    reached.current = next;
    turn(next);
  };

  const turnByKey = (event: KeyboardEvent) => {
    const next = step(event.key, index, texts.length) ?? find(event);
    if (next === undefined) return;
    event.preventDefault();
    turn(next);
  };

  const find = ({ key, timeStamp, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
    if (key.length !== 1 || key === ' ' || ctrlKey || metaKey || altKey) return undefined;
    const text = (timeStamp - typed.current.time < typingPause ? typed.current.text : '') + key.toLowerCase();
    typed.current = { text, time: timeStamp };
    const equal = texts.findIndex((row) => row !== '' && Number(row) === Number(text));
    return equal >= 0 ? equal : texts.findIndex((row) => row.toLowerCase().startsWith(text));
  };

  return (
    <div className={styles.column}>
      <div
        ref={box}
        className={styles.wheel}
        role="spinbutton"
        tabIndex={0}
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={texts.length - 1}
        aria-valuenow={index}
        aria-valuetext={texts[index] ?? ''}
        onScroll={follow}
        onKeyDown={turnByKey}
        onClick={({ clientY }) => {
          const row = Math.floor((clientY - box.current!.getBoundingClientRect().top) / rowHeight());
          turn(Math.max(index, 0) + row - (rowsOnShow - 1) / 2);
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
      </div>
      {unit && <span className={styles.unit}>{unit}</span>}
    </div>
  );
}

/** Wheels side by side, with a band behind the chosen rows. */
export function Wheels({ children }: { children: ReactNode }) {
  return <div className={styles.wheels}>{children}</div>;
}

/** Returns the row that a key turns to. "Up" leads to the next row. */
function step(key: string, index: number, count: number): number | undefined {
  const last = count - 1;
  const rows: Record<string, number> = {
    ArrowUp: index + 1,
    ArrowDown: index - 1,
    PageUp: Math.min(index + rowsOnShow, last),
    PageDown: Math.max(index - rowsOnShow, 0),
    Home: 0,
    End: last,
  };
  return rows[key];
}
