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
  return splitIntoBlocks(items).map((block) => {
    const start = end;
    end += block.length;
    return (
      <Block key={start === 0 ? 'first' : block[0]!.id} count={block.length} dropsFar={dropsFar}>
        {() => block.map((item, at) => children(item, start + at))}
      </Block>
    );
  });
}

const maxUndividedRows = 24;
const maxBlockRows = 16;

/** Splits rows into blocks. Ids divisible by 10 start a block, so most rows stay in theirs when others come or go. */
function splitIntoBlocks<T extends Item>(items: readonly T[]): (readonly T[])[] {
  if (items.length <= maxUndividedRows) return [items];
  const blocks: T[][] = [];
  for (const item of items) {
    const lastBlock = blocks.at(-1);
    if (!lastBlock || lastBlock.length === maxBlockRows || Number(item.id) % 10 === 0) blocks.push([item]);
    else lastBlock.push(item);
  }
  return blocks;
}

interface BlockProps {
  count: number;
  dropsFar: boolean;
  children: () => ReactNode;
}

function Block({ count, dropsFar, children }: BlockProps) {
  const block = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(false);
  const [itemHeight, setItemHeight] = useState(rowHeight);
  const removeRows = useEffectEvent((height: number) => {
    setItemHeight(height / count);
    setDrawn(false);
  });
  useLayoutEffect(() => {
    if (!isDrawn) return onceNear(block.current!, () => setDrawn(true));
    return dropsFar ? onceFar(block.current!, (height) => removeRows(height)) : undefined;
  }, [isDrawn, dropsFar]);
  const height = `${itemHeight * count}px`;
  return (
    <div
      ref={block}
      role="none"
      className={styles.block}
      style={isDrawn ? { containIntrinsicHeight: `auto ${height}` } : { height }}
    >
      {isDrawn && children()}
    </div>
  );
}

/**
 * Calls `onNear` at once for a block that is visible or right beside the viewport, where a row may just have been moved.
 * For others, waits until the user scrolls within two screens.
 */
function onceNear(block: Element, onNear: () => void): (() => void) | undefined {
  const scroller = scrollerOf(block);
  const { top, bottom } = block.getBoundingClientRect();
  const viewport = scroller?.getBoundingClientRect();
  if (!viewport || (top < viewport.bottom + 2 * rowHeight && bottom > viewport.top - 2 * rowHeight)) {
    onNear();
    return undefined;
  }
  const observer = new IntersectionObserver(
    (entries) => {
      if (entries.some((entry) => entry.isIntersecting)) startTransition(onNear);
    },
    { root: scroller, rootMargin: '200%' },
  );
  observer.observe(block);
  return () => observer.disconnect();
}

/** Calls `onFar` with a block's height once it is four screens away, unless it is hidden or has the focus. */
function onceFar(block: Element, onFar: (height: number) => void): () => void {
  const observer = new IntersectionObserver(
    (entries) => {
      const { isIntersecting, boundingClientRect } = entries.at(-1)!;
      if (isIntersecting || !boundingClientRect.height || block.contains(document.activeElement)) return;
      onFar(boundingClientRect.height);
    },
    { root: scrollerOf(block), rootMargin: '400%' },
  );
  observer.observe(block);
  return () => observer.disconnect();
}
