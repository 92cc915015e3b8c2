import { observer } from 'mobx-react-lite';
import { type ComponentProps, type KeyboardEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { translate } from '../../core/texts/translate';
import { LiveRegion } from '../basics/LiveRegion';
import { Icon } from '../icons/Icon';
import { slide } from '../motion/slide';
import { LongRows, rowHeight } from './LongRows';
import styles from './ReorderList.module.css';
import { SwipeRow } from './SwipeRow';

export interface ReorderItem<I extends string | number> {
  id: I;
  /** For screen readers. */
  label: string;
  gripId?: string;
  content: ReactNode;
  /** Content below the row that moves with it. */
  below?: ReactNode;
}

interface ReorderListProps<I extends string | number> {
  items: readonly ReorderItem<I>[];
  /** Called with all ids in their new order, and with the id of the moved row. */
  onOrder: (ids: I[], moved: I) => void;
  /** Lets the user swipe a row aside and remove it. */
  onRemove?: (id: I) => void;
}

interface Drag<I extends string | number> {
  /** The list at the start of the drag. Rows that come or go during the drag are shown afterwards. */
  items: readonly ReorderItem<I>[];
  from: number;
  to: number;
  /** How far the row has been dragged. */
  offset: number;
  /** Where the row was grabbed, from its top. */
  grabOffset: number;
  height: number;
}

/** The time between two steps by which the list scrolls under a finger that rests, in milliseconds. */
const scrollPause = 50;

/** A list whose rows are reordered by dragging their grips, or with the arrow keys. */
export const ReorderList = observer(function ReorderList<I extends string | number>(props: ReorderListProps<I>) {
  const { onOrder, onRemove } = props;
  const grips = useRef(new Map<I, HTMLElement>());
  const rowOf = ({ id }: ReorderItem<I>) => grips.current.get(id)?.closest<HTMLElement>(`.${styles.place}`);
  const { list, items, drag, startDrag, moveDrag, endDrag } = useRowDrag(props.items, rowOf);
  const [announcement, setAnnouncement] = useState('');

  const move = (from: number, to: number) => {
    if (from === to || !(to in items)) return;
    const ids = items.map((item) => item.id);
    ids.splice(to, 0, ...ids.splice(from, 1));
    setAnnouncement(translate('{}: place {} of {}', items[from]!.label, to + 1, ids.length));
    onOrder(ids, ids[to]!);
  };

  const moveByKey = (at: number, event: KeyboardEvent<HTMLElement>) => {
    const offset = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (!offset) return;
    event.preventDefault();
    flushSync(() => move(at, at + offset));
    // A row that was moved in the DOM loses the focus; one that keeps it may be outside the viewport.
    const grip = grips.current.get(items[at]!.id);
    grip?.focus();
    grip?.scrollIntoView({ block: 'nearest' });
  };

  return (
    <div>
      <div ref={list} className={styles.list} data-dragging={!!drag || undefined}>
        <LongRows items={items}>
          {(item, at) => (
            <div
              key={item.id}
              className={styles.place}
              style={{ translate: drag && `0 ${shiftOf(at, drag)}px` }}
              data-dragged={drag?.from === at || undefined}
            >
              <RowWithGrip
                item={item}
                onRemove={onRemove}
                grip={{
                  ref: (grip) => void (grip ? grips.current.set(item.id, grip) : grips.current.delete(item.id)),
                  onPointerDown: (event) => startDrag(at, event),
                  onPointerMove: moveDrag,
                  onPointerUp: () => endDrag(move),
                  onPointerCancel: () => endDrag(),
                  onKeyDown: (event) => moveByKey(at, event),
                }}
              />
              {item.below}
            </div>
          )}
        </LongRows>
      </div>
      <LiveRegion>{announcement}</LiveRegion>
    </div>
  );
});

/**
 * Follows a finger that drags a row by its grip. Returns the rows to show, and `drag`, which is undefined while no row is
 * being dragged.
 */
function useRowDrag<I extends string | number>(
  currentItems: readonly ReorderItem<I>[],
  rowOf: (item: ReorderItem<I>) => HTMLElement | null | undefined,
) {
  const list = useRef<HTMLDivElement>(null);
  const [drag, setDrag] = useState<Drag<I>>();
  const scrollTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const items = drag?.items ?? currentItems;

  /** Returns where the rows are without the shifts of the drag. Heights of rows not drawn yet are estimated. */
  const measureRows = () => {
    let end = 0;
    return items.map((item) => {
      const row = rowOf(item);
      const top = row ? row.offsetTop + row.parentElement!.offsetTop : end;
      const height = row?.offsetHeight ?? rowHeight;
      end = top + height;
      return { top, height };
    });
  };

  const heightInList = ({ clientY }: PointerEvent) => clientY - list.current!.getBoundingClientRect().top;

  const startDrag = (from: number, event: PointerEvent) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    const { top, height } = measureRows()[from]!;
    setDrag({ items, from, to: from, offset: 0, grabOffset: heightInList(event) - top, height });
  };

  const moveDrag = (event: PointerEvent) => {
    clearTimeout(scrollTimer.current);
    if (!drag || !list.current) return;
    const { from, grabOffset, height } = drag;
    // Measured on each move, since the list grows when further rows are drawn.
    const rows = measureRows();
    const top = heightInList(event) - grabOffset;
    // A row makes room once the edge of the dragged row has reached its middle.
    const isPassed = (row: { top: number; height: number }, at: number) =>
      at !== from && row.top + row.height / 2 < top + (at < from ? 0 : height);
    // Rendered at once, to scroll to the row's new position.
    flushSync(() => setDrag({ ...drag, offset: top - rows[from]!.top, to: rows.filter(isPassed).length }));
    rowOf(items[from]!)!.scrollIntoView({ block: 'nearest' });
    // Goes on scrolling while the finger rests at the edge.
    if (heightInList(event) !== top + grabOffset) scrollTimer.current = setTimeout(() => moveDrag(event), scrollPause);
  };

  const endDrag = (onDrop?: (from: number, to: number) => void) => {
    clearTimeout(scrollTimer.current);
    if (!drag) return;
    const item = items[drag.from]!;
    const { top } = rowOf(item)!.getBoundingClientRect();
    flushSync(() => {
      setDrag(undefined);
      onDrop?.(drag.from, drag.to);
    });
    // The list's owner may hide the grips while the order is being saved.
    const row = rowOf(item);
    if (row) slide(row, top - row.getBoundingClientRect().top);
  };

  return { list, items, drag, startDrag, moveDrag, endDrag };
}

interface RowWithGripProps<I extends string | number> {
  item: ReorderItem<I>;
  onRemove?: (id: I) => void;
  /** The properties of the grip's button. */
  grip: ComponentProps<'button'>;
}

function RowWithGrip<I extends string | number>({ item, onRemove, grip }: RowWithGripProps<I>) {
  const { id, label, content, gripId = `grip.${id}` } = item;
  const row = (
    <div className={styles.row}>
      <div className={styles.content}>{content}</div>
      <button
        {...grip}
        type="button"
        className={styles.grip}
        aria-label={translate('Move: {}', label)}
        aria-keyshortcuts="ArrowUp ArrowDown"
        data-testid={gripId}
      >
        <Icon name="qelvo-icon-bars" size={20} />
      </button>
    </div>
  );
  if (!onRemove) return row;
  const remove = {
    label: translate('Remove: {}', label),
    icon: 'qelvo-icon-trash-can',
    isDestructive: true,
    onPress: () => onRemove(id),
  };
  return <SwipeRow actions={[remove]}>{row}</SwipeRow>;
}

/** How far a row makes room for the dragged one. */
function shiftOf(at: number, { from, to, offset, height }: Omit<Drag<never>, 'items'>): number {
  if (at === from) return offset;
  if (from < at && at <= to) return -height;
  return to <= at && at < from ? height : 0;
}
