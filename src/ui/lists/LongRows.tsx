import { type ReactNode, startTransition, useLayoutEffect, useRef, useState } from 'react';
import styles from './LongRows.module.css';
import { scrollerOf } from './ReachedEnd';

interface Item {
  readonly id: number | string;
}

/** How high a row is taken to be until it is drawn. */
export const rowHeight = 64;

interface LongRowsProps<T extends Item> {
  items: readonly T[];
  children: (item: T, at: number) => ReactNode;
}

/**
 * The rows of a list that can be very long: they are drawn once the user comes near them. Screen readers count only
 * what is drawn, so a `li` says itself which one of how many it is.
 */
export function LongRows<T extends Item>({ items, children }: LongRowsProps<T>) {
  let end = 0;
  return cut(items).map((block) => {
    const start = end;
    end += block.length;
    return (
      <Block key={start && block[0]!.id} count={block.length}>
        {() => block.map((item, at) => children(item, start + at))}
      </Block>
    );
  });
}

/** Blocks begin where an id says so: when rows come or go, most others stay in theirs and aren't drawn anew. */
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
  children: () => ReactNode;
}

function Block({ count, children }: BlockProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(false);
  useLayoutEffect(() => (isDrawn ? undefined : onceNear(place.current!, () => setDrawn(true))), [isDrawn]);
  const height = `${rowHeight * count}px`;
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
 * Tells at once of what is on the screen or right beside it, where a row may just have been moved, and of all else when
 * the user comes within two screens of it.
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
