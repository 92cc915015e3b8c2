import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { dragItem, resizeItem } from './dragItem';
import styles from './plan.module.css';
import { followGestures, type Held, sizeOf } from './planGestures';
import type { PlanView, Point, Size } from './planView';

/** Places and sizes count in the plan's own units. */
export interface PlanItem extends Point {
  key: string;
  /** Grows with the plan. Without a size the item keeps that of its view on the screen. */
  size?: Size;
  /** So much of it stands above its place, in pixels of the screen. */
  rise?: number;
  /** Holds a button, by which the item is selected. A part of it marked `data-resizes` changes the item's size. */
  view: ReactNode;
}

export interface PlanProps {
  /** Keeps how far the plan is zoomed and where it stands. */
  view: PlanView;
  size: Size;
  /** The address of a picture. */
  picture?: string;
  /** "#RRGGBB", in place of a picture. Without both there is a grid. */
  colour?: string;
  items: readonly PlanItem[];
  /** The key of the one item that can be dragged. */
  selected?: string;
  /** A tap on an item, or beside all of them. */
  onSelect: (key: string | undefined) => void;
  /** When an item begins to follow the finger, and when it has stopped. */
  onHold?: (isHeld: boolean) => void;
  onMove?: (key: string, place: Point) => void;
  onResize?: (key: string, size: Size) => void;
  /** Stands above the selected item. */
  card?: ReactNode;
}

const finite = (value: number) => (Number.isFinite(value) ? value : 0);
const isColour = (text: string | undefined) => /^#[\da-f]{6}$/i.test(text ?? '');

/** A picture to move and to zoom, with things on it. */
export function Plan(props: PlanProps) {
  const { view, size, picture, colour, selected, onSelect, card } = props;
  const items = props.items.map((item) => ({ ...item, x: finite(item.x), y: finite(item.y) }));
  const area = useRef<HTMLDivElement>(null);
  const layer = useRef<HTMLDivElement>(null);
  const cardFrame = useRef<HTMLDivElement>(null);

  const elementOf = (key: string | undefined) =>
    [...(layer.current?.children ?? [])].find(
      (element): element is HTMLElement => element instanceof HTMLElement && element.dataset.item === key,
    );
  /** Moves one layer and sets one number: React draws nothing while the fingers move. */
  const draw = useEffectEvent(() => {
    const { style } = layer.current!;
    style.transform = `translate(${view.x}px, ${view.y}px)`;
    style.setProperty('--zoom', String(view.scale));
    const item = selected && cardFrame.current && elementOf(selected);
    if (!item) return;
    const [{ left, top }, frame] = [item.getBoundingClientRect(), area.current!.getBoundingClientRect()];
    cardFrame.current!.style.setProperty('--left', `${left - frame.left}px`);
    cardFrame.current!.style.setProperty('--top', `${top - frame.top}px`);
  });
  const fit = useEffectEvent(() => {
    const sizes = Array.from(layer.current!.children, (element) =>
      element instanceof HTMLElement && element.dataset.item ? sizeOf(element) : { width: 0, height: 0 },
    );
    const largest = {
      width: Math.max(0, ...sizes.map(({ width }) => width)),
      height: Math.max(0, ...sizes.map(({ height }) => height)),
    };
    view.fit(sizeOf(area.current!), size, items, largest);
  });
  const take = useEffectEvent((target: Element): Held | undefined => {
    const element = target.closest<HTMLElement>('[data-item]');
    const item = items.find(({ key }) => key === element?.dataset.item);
    if (!element || !item || item.key !== selected) return undefined;
    const hold = target.closest('[data-resizes]') ? resizeItem : dragItem;
    return hold(props, element, item);
  });

  useEffect(() => {
    const unfollow = view.follow(() => draw());
    const stopGestures = followGestures(area.current!, { view, take: (target) => take(target) });
    const watch = new ResizeObserver(() => fit());
    watch.observe(area.current!);
    return () => {
      unfollow();
      stopGestures();
      watch.disconnect();
    };
  }, [view]);
  useLayoutEffect(() => {
    fit();
    draw();
  });

  return (
    <div
      ref={area}
      className={styles.plan}
      onClick={({ target }) => onSelect((target as Element).closest<HTMLElement>('[data-item]')?.dataset.item)}
      data-testid="project.plan"
    >
      <div ref={layer} className={styles.layer} style={{ '--plan-width': size.width, '--plan-height': size.height }}>
        {picture ? (
          <img src={picture} alt="" draggable={false} />
        ) : (
          <div
            className={isColour(colour) ? undefined : styles.grid}
            style={isColour(colour) ? { background: colour } : undefined}
          />
        )}
        {items.map(({ key, x, y, size: own, rise, view: content }) => (
          <div
            key={key}
            className={styles.item}
            style={{
              '--x': x,
              '--y': y,
              ...(rise && { '--rise': `${rise}px` }),
              ...(own && { '--width': finite(own.width), '--height': finite(own.height) }),
            }}
            data-item={key}
            data-sized={own ? true : undefined}
            data-selected={key === selected || undefined}
          >
            {content}
          </div>
        ))}
      </div>
      {card && selected !== undefined && (
        <div ref={cardFrame} className={styles.card} onClick={(event) => event.stopPropagation()}>
          {card}
        </div>
      )}
    </div>
  );
}
