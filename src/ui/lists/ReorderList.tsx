import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { translate } from '../../core/texts/translate';
import { Heard } from '../basics/Heard';
import { Icon } from '../icons/Icon';
import { slide } from '../motion/slide';
import { LongRows, rowHeight } from './LongRows';
import styles from './ReorderList.module.css';
import { SwipeRow } from './SwipeRow';

export interface ReorderItem<I extends string | number> {
  id: I;
  /** Names the item to screen readers. */
  label: string;
  gripId?: string;
  content: ReactNode;
  /** Hangs below the row and moves with it. */
  below?: ReactNode;
}

interface ReorderListProps<I extends string | number> {
  items: readonly ReorderItem<I>[];
  /** Gets all ids in their new order, and the one that has been moved. */
  onOrder: (ids: I[], moved: I) => void;
  /** With it a row can be slid aside and removed. */
  onRemove?: (id: I) => void;
}

interface Drag<I extends string | number> {
  /** The list as it was when the row was taken: what comes or goes meanwhile shows afterwards. */
  items: readonly ReorderItem<I>[];
  from: number;
  to: number;
  /** How far the row has come. */
  way: number;
  /** Where in the row it was taken. */
  hold: number;
  height: number;
}

/** A list put in order by dragging the grips, or with the arrow keys on them. */
export const ReorderList = observer(function ReorderList<I extends string | number>(props: ReorderListProps<I>) {
  const { onOrder, onRemove } = props;
  const list = useRef<HTMLDivElement>(null);
  const grips = useRef(new Map<I, HTMLElement>());
  const [drag, setDrag] = useState<Drag<I>>();
  const { items } = drag ?? props;
  const [news, setNews] = useState('');

  const move = (from: number, to: number) => {
    if (from === to || !(to in items)) return;
    const ids = items.map((item) => item.id);
    ids.splice(to, 0, ...ids.splice(from, 1));
    setNews(translate('{}: place {} of {}', items[from]!.label, to + 1, ids.length));
    onOrder(ids, ids[to]!);
  };

  const placeOf = ({ id }: ReorderItem<I>) => grips.current.get(id)?.closest<HTMLElement>(`.${styles.place}`);

  /** Where the rows stand in the list, without the way that they give. Those far away may not be drawn yet. */
  const measure = () => {
    let end = 0;
    return items.map((item) => {
      const row = placeOf(item);
      const top = row ? row.offsetTop + row.parentElement!.offsetTop : end;
      const height = row?.offsetHeight ?? rowHeight;
      end = top + height;
      return { top, height };
    });
  };

  const heightInList = ({ clientY }: PointerEvent) => clientY - list.current!.getBoundingClientRect().top;

  const take = (from: number, event: PointerEvent) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    const { top, height } = measure()[from]!;
    setDrag({ items, from, to: from, way: 0, hold: heightInList(event) - top, height });
  };

  const carry = (event: PointerEvent) => {
    if (!drag) return;
    const { from, hold, height } = drag;
    // Measured each time: the list grows while rows are drawn that the user comes near.
    const rows = measure();
    const top = heightInList(event) - hold;
    // A row makes room once the edge of the one in hand has reached its middle.
    const isPassed = (row: { top: number; height: number }, at: number) =>
      at !== from && row.top + row.height / 2 < top + (at < from ? 0 : height);
    // The page follows the row to where it is now.
    flushSync(() => setDrag({ ...drag, way: top - rows[from]!.top, to: rows.filter(isPassed).length }));
    placeOf(items[from]!)!.scrollIntoView({ block: 'nearest' });
  };

  const drop = (isKept: boolean) => {
    if (!drag) return;
    const item = items[drag.from]!;
    const { top } = placeOf(item)!.getBoundingClientRect();
    flushSync(() => {
      setDrag(undefined);
      if (isKept) move(drag.from, drag.to);
    });
    // While the order is on its way, its owner may show the list without grips.
    const row = placeOf(item);
    if (row) slide(row, top - row.getBoundingClientRect().top);
  };

  const steer = (at: number, event: KeyboardEvent<HTMLElement>) => {
    const way = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (!way) return;
    event.preventDefault();
    flushSync(() => move(at, at + way));
    // A row put elsewhere in the page loses the focus; one that keeps it may have left the screen.
    const grip = grips.current.get(items[at]!.id);
    grip?.focus();
    grip?.scrollIntoView({ block: 'nearest' });
  };

  return (
    <div>
      <div ref={list} className={styles.list} data-dragging={!!drag || undefined}>
        <LongRows items={items}>
          {({ id, label, content, below, gripId = `grip.${id}` }, at) => {
            const row = (
              <div className={styles.row}>
                <div className={styles.content}>{content}</div>
                <button
                  ref={(grip) => void (grip ? grips.current.set(id, grip) : grips.current.delete(id))}
                  type="button"
                  className={styles.grip}
                  aria-label={translate('Move: {}', label)}
                  aria-keyshortcuts="ArrowUp ArrowDown"
                  onPointerDown={(event) => take(at, event)}
                  onPointerMove={carry}
                  onPointerUp={() => drop(true)}
                  onPointerCancel={() => drop(false)}
                  onKeyDown={(event) => steer(at, event)}
                  data-testid={gripId}
                >
                  <Icon name="qelvo-icon-bars" size={20} />
                </button>
              </div>
            );
            const remove = { label: translate('Remove: {}', label), icon: 'qelvo-icon-trash-can', isDestructive: true };
            return (
              <div
                key={id}
                className={styles.place}
                style={{ translate: drag && `0 ${shift(at, drag)}px` }}
                data-dragged={drag?.from === at || undefined}
              >
                {onRemove ? <SwipeRow actions={[{ ...remove, onPress: () => onRemove(id) }]}>{row}</SwipeRow> : row}
                {below}
              </div>
            );
          }}
        </LongRows>
      </div>
      <Heard>{news}</Heard>
    </div>
  );
});

/** How far a row gives way to the one in hand. */
function shift(at: number, { from, to, way, height }: Omit<Drag<never>, 'items'>): number {
  if (at === from) return way;
  if (from < at && at <= to) return -height;
  return to <= at && at < from ? height : 0;
}
