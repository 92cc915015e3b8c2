import { type ReactNode, startTransition, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import styles from './LongRows.module.css';
import { scrollerOf } from './ReachedEnd';

interface Item {
  readonly id: number | string;
}

/** The estimated height of a row that isn't drawn yet, in pixels. */
export const rowHeight = 64;

interface LongRowsProps<T extends Item> {
  items: readonly T[];
  /** Removes rows far outside the viewport. For endless lists, whose rows must have no state of their own. */
  dropsFar?: boolean;
  children: (item: T, at: number) => ReactNode;
}

/**
 * Draws the rows of a possibly very long list only when the user scrolls near them. Screen readers count only the drawn
 * rows, so each `li` must state its own position and the total.
 */
export function LongRows<T extends Item>({ items, dropsFar = false, children }: LongRowsProps<T>) {
  let end = 0;
  return cut(items).map((block) => {
    const start = end;
    end += block.length;
    return (
      <Block key={start && block[0]!.id} count={block.length} dropsFar={dropsFar}>
        {() => block.map((item, at) => children(item, start + at))}
      </Block>
    );
  });
}

/** Splits rows into blocks. Ids divisible by 10 start a block, so most rows stay in theirs when others come or go. */
function cut<T extends Item>(items: readonly T[]): (readonly T[])[] {
  if (items.length <= 24) return [items];
  const blocks: T[][] = [];
  for (const item of items) {
    const last = blocks.at(-1);
    if (!last || last.length === 16 || Number(item.id) % 10 === 0) blocks.push([item]);
    else last.push(item);
  }
  return blocks;
}

interface BlockProps {
  count: number;
  dropsFar: boolean;
  children: () => ReactNode;
}

function Block({ count, dropsFar, children }: BlockProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(false);
  const [heightOfOne, setHeightOfOne] = useState(rowHeight);
  const drop = useEffectEvent((height: number) => {
    setHeightOfOne(height / count);
    setDrawn(false);
  });
  useLayoutEffect(() => {
    if (!isDrawn) return onceNear(place.current!, () => setDrawn(true));
    return dropsFar ? onceFar(place.current!, (height) => drop(height)) : undefined;
  }, [isDrawn, dropsFar]);
  const height = `${heightOfOne * count}px`;
  return (
    <div
      ref={place}
      role="none"
      className={styles.block}
      style={isDrawn ? { containIntrinsicHeight: `auto ${height}` } : { height }}
    >
      {isDrawn && children()}
    </div>
  );
}

/**
 * Calls `tell` at once for a block that is visible or right beside the viewport, where a row may just have been moved.
 * For others, waits until the user scrolls within two screens.
 */
function onceNear(place: Element, tell: () => void): (() => void) | undefined {
  const scroller = scrollerOf(place);
  const { top, bottom } = place.getBoundingClientRect();
  const screen = scroller?.getBoundingClientRect();
  if (!screen || (top < screen.bottom + 2 * rowHeight && bottom > screen.top - 2 * rowHeight)) {
    tell();
    return undefined;
  }
  const observer = new IntersectionObserver(
    (entries) => {
      if (entries.some((entry) => entry.isIntersecting)) startTransition(tell);
    },
    { root: scroller, rootMargin: '200%' },
  );
  observer.observe(place);
  return () => observer.disconnect();
}

/** Calls `tell` with a block's height once it is four screens away, unless it is hidden or has the focus. */
function onceFar(place: Element, tell: (height: number) => void): () => void {
  const observer = new IntersectionObserver(
    (entries) => {
      const { isIntersecting, boundingClientRect } = entries.at(-1)!;
      if (isIntersecting || !boundingClientRect.height || place.contains(document.activeElement)) return;
      tell(boundingClientRect.height);
    },
    { root: scrollerOf(place), rootMargin: '400%' },
  );
  observer.observe(place);
  return () => observer.disconnect();
}
