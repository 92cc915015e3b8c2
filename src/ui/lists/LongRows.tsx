import { type ReactNode, startTransition, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import styles from './LongRows.module.css';
import { scrollerOf } from './ReachedEnd';

interface Item {
  readonly id: number | string;
}

/** How high a row is taken to be until it is drawn. */
export const rowHeight = 64;

interface LongRowsProps<T extends Item> {
  items: readonly T[];
  /** Takes away what the user has left far behind: for lists without an end, whose rows keep nothing of their own. */
  dropsFar?: boolean;
  children: (item: T, at: number) => ReactNode;
}

/**
 * The rows of a list that can be very long: they are drawn once the user comes near them. Screen readers count only
 * what is drawn, so a `li` says itself which one of how many it is.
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

/** Tells the height of what is four screens away, unless the page is covered or the keys are at work there. */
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
