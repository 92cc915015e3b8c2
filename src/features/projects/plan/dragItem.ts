import type { DrawnItems } from './drawnItems';
import type { PlanItem, PlanProps } from './Plan';
import { type Held, sizeOf, tapRoom } from './planGestures';
import { clamp, type Point, type Size } from './planView';
import { putItem } from './putItem';

interface Plan extends Pick<PlanProps, 'view' | 'size' | 'onHold' | 'onMove' | 'onResize'> {
  /** Keeps the item under the finger even if the plan is drawn anew. */
  drawn: DrawnItems;
}

/** Lets an item follow the finger, however far the plan is zoomed. Given up, it goes back. */
export function dragItem(plan: Plan, element: HTMLElement, item: PlanItem): Held | undefined {
  const { view, drawn, onHold, onMove } = plan;
  if (!onMove) return undefined;
  const room = sizeOf(element);
  const from = view.placeWithin(item, room);
  let place: Point | undefined;
  let way: Point = { x: 0, y: 0 };
  const show = (at: Point) => {
    drawn.held = { ...item, ...at };
    putItem(view, element, drawn.held, room);
    view.draw();
  };
  return {
    moveTo(x, y) {
      if (!place) onHold?.(true);
      way = { x, y };
      place = view.placeWithin({ x: from.x + x / view.scale, y: from.y + y / view.scale }, room);
      show(place);
    },
    end(isKept) {
      // An item at the edge is drawn elsewhere than it is kept: what the finger has hardly changed stays as it was.
      const along = (axis: keyof Point) => (Math.abs(way[axis]) < tapRoom ? item[axis] : place![axis]);
      const end = isKept && place ? { x: along('x'), y: along('y') } : item;
      show(end);
      drawn.held = undefined;
      if (isKept && place) onMove(item.key, end);
      onHold?.(false);
    },
  };
}

/** The same for its lower right corner. */
export function resizeItem(plan: Plan, element: HTMLElement, item: PlanItem): Held | undefined {
  const { view, drawn, size: whole, onHold, onResize } = plan;
  const { size: from } = item;
  if (!from || !onResize) return undefined;
  let size: Size | undefined;
  const show = (now: Size) => {
    drawn.held = { ...item, size: now };
    putItem(view, element, drawn.held, now);
    view.draw();
  };
  return {
    moveTo(x, y) {
      if (!size) onHold?.(true);
      size = {
        width: clamp(from.width + x / view.scale, whole.width / 100, whole.width),
        height: clamp(from.height + y / view.scale, whole.height / 100, whole.height),
      };
      show(size);
    },
    end(isKept) {
      if (!isKept) show(from);
      drawn.held = undefined;
      if (isKept && size) onResize(item.key, size);
      onHold?.(false);
    },
  };
}
