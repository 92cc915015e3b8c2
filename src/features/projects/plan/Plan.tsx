import { type ReactNode, type Ref, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { dragItem, resizeItem } from './dragItem';
import { DrawnItems } from './drawnItems';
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
const finiteSize = ({ width, height }: Size): Size => ({ width: finite(width), height: finite(height) });
const isColour = (text: string | undefined) => /^#[\da-f]{6}$/i.test(text ?? '');

/** A picture to move and to zoom, with things on it. */
export function Plan(props: PlanProps) {
  const { view, size, picture, colour, selected, onSelect, card } = props;
  const items = props.items.map((item) => ({
    ...item,
    x: finite(item.x),
    y: finite(item.y),
    size: item.size && finiteSize(item.size),
  }));
  const area = useRef<HTMLDivElement>(null);
  const layer = useRef<HTMLDivElement>(null);
  const cardFrame = useRef<HTMLDivElement>(null);

  const ground = useRef<HTMLElement>(null);
  const [drawn] = useState(() => new DrawnItems());
  /** At what zoom all items were put in their places. */
  const scale = useRef<number>(undefined);

  const draw = useEffectEvent(() => {
    layer.current!.style.transform = `translate(${view.x}px, ${view.y}px)`;
    if (scale.current !== view.scale) {
      ground.current!.style.setProperty('--zoom', String(view.scale));
      drawn.put(view, items);
      scale.current = view.scale;
    }
    const item = cardFrame.current && drawn.elementOf(selected);
    if (!item) return;
    const [{ left, top }, frame] = [item.getBoundingClientRect(), area.current!.getBoundingClientRect()];
    cardFrame.current!.style.setProperty('--left', `${left - frame.left}px`);
    cardFrame.current!.style.setProperty('--top', `${top - frame.top}px`);
  });
  const fit = useEffectEvent(() => {
    const largest = drawn.measure(layer.current!);
    scale.current = undefined;
    view.fit(sizeOf(area.current!), size, items, largest);
    draw();
  });
  const take = useEffectEvent((target: Element): Held | undefined => {
    const element = target.closest<HTMLElement>('[data-item]');
    const item = items.find(({ key }) => key === element?.dataset.item);
    if (!element || !item || item.key !== selected) return undefined;
    const hold = target.closest('[data-resizes]') ? resizeItem : dragItem;
    return hold({ ...props, drawn }, element, item);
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
  useLayoutEffect(() => fit());

  return (
    <div
      ref={area}
      className={styles.plan}
      onClick={({ target }) => onSelect((target as Element).closest<HTMLElement>('[data-item]')?.dataset.item)}
      data-testid="project.plan"
    >
      <div ref={layer} className={styles.layer} style={{ '--plan-width': size.width, '--plan-height': size.height }}>
        {picture ? (
          <img ref={ground as Ref<HTMLImageElement>} src={picture} alt="" draggable={false} />
        ) : (
          <div
            ref={ground as Ref<HTMLDivElement>}
            className={isColour(colour) ? undefined : styles.grid}
            style={isColour(colour) ? { background: colour } : undefined}
          />
        )}
        {items.map(({ key, view: content }) => (
          <div key={key} className={styles.item} data-item={key} data-selected={key === selected || undefined}>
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
