import { type ReactNode, type Ref, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { dragItem, resizeItem } from './dragItem';
import { DrawnItems } from './drawnItems';
import styles from './plan.module.css';
import { followGestures, type ItemDrag, sizeOf } from './planGestures';
import type { PlanView, Point, Size } from './planView';

/** Something on a plan. Places and sizes are in the plan's own units. */
export interface PlanItem extends Point {
  key: string;
  /** A size that scales with the plan. Without it, the item keeps the size of its view on the screen. */
  size?: Size;
  /** How far the item is drawn above its place, in screen pixels. */
  rise?: number;
  /** Contains a button that selects the item. Dragging a part marked `data-resizes` changes the item's size. */
  view: ReactNode;
}

export interface PlanProps {
  /** The plan's zoom and position. */
  view: PlanView;
  size: Size;
  /** The address of the picture. */
  picture?: string;
  /** "#RRGGBB", used without a picture. Without both, the plan shows a grid. */
  colour?: string;
  items: readonly PlanItem[];
  /** The key of the selected item, the only one that can be dragged. */
  selectedKey?: string;
  /** Called for a tap on an item, or beside all items. */
  onSelect: (key: string | undefined) => void;
  onMove?: (key: string, place: Point) => void;
  onResize?: (key: string, size: Size) => void;
  /** Shown above the selected item. */
  card?: ReactNode;
}

/** Stored places and sizes can be broken numbers, which count as 0. */
const finite = (value: number) => (Number.isFinite(value) ? value : 0);
const finiteSize = ({ width, height }: Size): Size => ({ width: finite(width), height: finite(height) });
const isColour = (text: string | undefined) => /^#[\da-f]{6}$/i.test(text ?? '');

/** A plan with items on it, which the user can pan and zoom. */
export function Plan(props: PlanProps) {
  const { view, size, picture, colour, selectedKey, onSelect, card } = props;
  const items = props.items.map((item) => ({
    ...item,
    x: finite(item.x),
    y: finite(item.y),
    size: item.size && finiteSize(item.size),
  }));
  const area = useRef<HTMLDivElement>(null);
  const layer = useRef<HTMLDivElement>(null);
  const cardFrame = useRef<HTMLDivElement>(null);

  const background = useRef<HTMLElement>(null);
  const [drawnItems] = useState(() => new DrawnItems());

  const placeCard = () => {
    const item = cardFrame.current && drawnItems.elementOf(selectedKey);
    if (!item) return;
    const itemRect = item.getBoundingClientRect();
    const areaRect = area.current!.getBoundingClientRect();
    cardFrame.current!.style.setProperty('--left', `${itemRect.left - areaRect.left}px`);
    cardFrame.current!.style.setProperty('--top', `${itemRect.top - areaRect.top}px`);
  };
  // Drawn without a React render, since a gesture changes the view with every frame.
  const draw = useEffectEvent(() => {
    layer.current!.style.transform = `translate(${view.x}px, ${view.y}px)`;
    if (drawnItems.scale !== view.scale) {
      background.current!.style.setProperty('--zoom', String(view.scale));
      drawnItems.position(view, items);
    }
    placeCard();
  });
  const fitPlan = useEffectEvent(() => {
    const largest = drawnItems.measure(layer.current!);
    view.fit(sizeOf(area.current!), size, items, largest);
    draw();
  });
  const startDrag = useEffectEvent((target: Element): ItemDrag | undefined => {
    const element = target.closest<HTMLElement>('[data-item]');
    const item = items.find(({ key }) => key === element?.dataset.item);
    if (!element || !item || item.key !== selectedKey) return undefined;
    const start = target.closest('[data-resizes]') ? resizeItem : dragItem;
    return start({ ...props, drawnItems }, element, item);
  });

  useEffect(() => {
    const unfollow = view.follow(() => draw());
    const stopGestures = followGestures(area.current!, { view, startDrag: (target) => startDrag(target) });
    const watch = new ResizeObserver(() => fitPlan());
    watch.observe(area.current!);
    return () => {
      unfollow();
      stopGestures();
      watch.disconnect();
    };
  }, [view]);
  useLayoutEffect(() => fitPlan());

  return (
    <div
      ref={area}
      className={styles.plan}
      onClick={({ target }) => onSelect((target as Element).closest<HTMLElement>('[data-item]')?.dataset.item)}
      data-testid="project.plan"
    >
      <div ref={layer} className={styles.layer} style={{ '--plan-width': size.width, '--plan-height': size.height }}>
        {picture ? (
          <img ref={background as Ref<HTMLImageElement>} src={picture} alt="" draggable={false} />
        ) : (
          <div
            ref={background as Ref<HTMLDivElement>}
            className={isColour(colour) ? undefined : styles.grid}
            style={isColour(colour) ? { background: colour } : undefined}
          />
        )}
        {items.map(({ key, view: content }) => (
          <div key={key} className={styles.item} data-item={key} data-selected={key === selectedKey || undefined}>
            {content}
          </div>
        ))}
      </div>
      {card && selectedKey !== undefined && (
        <div ref={cardFrame} className={styles.card} onClick={(event) => event.stopPropagation()}>
          {card}
        </div>
      )}
    </div>
  );
}
