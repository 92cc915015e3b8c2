import type { PlanItem, PlanProps } from './Plan';
import { type Held, sizeOf } from './planGestures';
import { clamp, type Point, type Size } from './planView';

type Plan = Pick<PlanProps, 'view' | 'size' | 'onHold' | 'onMove' | 'onResize'>;

/** Lets an item follow the finger, however far the plan is zoomed. Given up, it goes back. */
export function dragItem(plan: Plan, element: HTMLElement, item: PlanItem): Held | undefined {
  const { view, onHold, onMove } = plan;
  if (!onMove) return undefined;
  const from = view.placeWithin(item, sizeOf(element), item.rise);
  let place: Point | undefined;
  const show = ({ x, y }: Point) => {
    element.style.setProperty('--x', String(x));
    element.style.setProperty('--y', String(y));
    view.draw();
  };
  return {
    moveTo(x, y) {
      if (!place) onHold?.(true);
      place = view.placeWithin({ x: from.x + x / view.scale, y: from.y + y / view.scale }, sizeOf(element), item.rise);
      show(place);
    },
    end(isKept) {
      if (isKept && place) onMove(item.key, place);
      else show(item);
      onHold?.(false);
    },
  };
}

/** The same for its lower right corner. */
export function resizeItem(plan: Plan, element: HTMLElement, item: PlanItem): Held | undefined {
  const { view, size: whole, onHold, onResize } = plan;
  const { size: from } = item;
  if (!from || !onResize) return undefined;
  let size: Size | undefined;
  const show = ({ width, height }: Size) => {
    element.style.setProperty('--width', String(width));
    element.style.setProperty('--height', String(height));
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
      if (isKept && size) onResize(item.key, size);
      else show(from);
      onHold?.(false);
    },
  };
}
