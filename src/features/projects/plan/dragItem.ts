import type { DrawnItems } from './drawnItems';
import type { PlanItem, PlanProps } from './Plan';
import { type ItemDrag, sizeOf, tapTolerance } from './planGestures';
import { clamp, type Point, type Size } from './planView';
import { positionItem } from './positionItem';

interface Plan extends Pick<PlanProps, 'view' | 'size' | 'onMove' | 'onResize'> {
  /** Keeps the dragged item under the finger even if the plan is rendered again. */
  drawn: DrawnItems;
}

/** Lets the user drag an item, at any zoom. If the drag is cancelled, the item returns to its place. */
export function dragItem(plan: Plan, element: HTMLElement, item: PlanItem): ItemDrag | undefined {
  const { view, drawn, onMove } = plan;
  if (!onMove) return undefined;
  const room = sizeOf(element);
  const from = view.placeWithin(item, room);
  let place: Point | undefined;
  let moved: Point = { x: 0, y: 0 };
  const show = (at: Point) => {
    drawn.dragged = { ...item, ...at };
    positionItem(view, element, drawn.dragged, room);
    view.draw();
  };
  return {
    moveTo(x, y) {
      moved = { x, y };
      place = view.placeWithin({ x: from.x + x / view.scale, y: from.y + y / view.scale }, room);
      show(place);
    },
    end(isKept) {
      // An item outside the plan is drawn at its edge. Along an axis with little movement, its stored place stays.
      const along = (axis: keyof Point) => (Math.abs(moved[axis]) < tapTolerance ? item[axis] : place![axis]);
      const end = isKept && place ? { x: along('x'), y: along('y') } : item;
      show(end);
      drawn.dragged = undefined;
      if (isKept && place) onMove(item.key, end);
    },
  };
}

/** Lets the user resize an item by its lower right corner. */
export function resizeItem(plan: Plan, element: HTMLElement, item: PlanItem): ItemDrag | undefined {
  const { view, drawn, size: whole, onResize } = plan;
  const { size: from } = item;
  if (!from || !onResize) return undefined;
  let size: Size | undefined;
  const show = (now: Size) => {
    drawn.dragged = { ...item, size: now };
    positionItem(view, element, drawn.dragged, now);
    view.draw();
  };
  return {
    moveTo(x, y) {
      size = {
        width: clamp(from.width + x / view.scale, whole.width / 100, whole.width),
        height: clamp(from.height + y / view.scale, whole.height / 100, whole.height),
      };
      show(size);
    },
    end(isKept) {
      if (!isKept) show(from);
      drawn.dragged = undefined;
      if (isKept && size) onResize(item.key, size);
    },
  };
}
