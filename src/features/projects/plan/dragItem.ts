import type { DrawnItems } from './drawnItems';
import type { PlanItem, PlanProps } from './Plan';
import { type ItemDrag, sizeOf, tapTolerance } from './planGestures';
import type { Point, Size } from './planView';
import { positionItem } from './positionItem';

interface DragContext extends Pick<PlanProps, 'view' | 'size' | 'onMove' | 'onResize'> {
  /** Keeps the dragged item under the finger even if the plan is rendered again. */
  drawnItems: DrawnItems;
}

/** Lets the user drag an item, at any zoom. If the drag is cancelled, the item returns to its place. */
export function dragItem(plan: DragContext, element: HTMLElement, item: PlanItem): ItemDrag | undefined {
  const { view, drawnItems, onMove } = plan;
  if (!onMove) return undefined;
  const itemSize = sizeOf(element);
  const startPlace = view.placeWithin(item, itemSize);
  let place = startPlace;
  let movement: Point = { x: 0, y: 0 };
  const showAt = (at: Point) => {
    drawnItems.dragged = { ...item, ...at };
    positionItem(view, element, drawnItems.dragged, itemSize);
    view.draw();
  };
  return {
    moveTo(x, y) {
      movement = { x, y };
      place = view.placeWithin({ x: startPlace.x + x / view.scale, y: startPlace.y + y / view.scale }, itemSize);
      showAt(place);
    },
    end(isKept) {
      if (!isKept) return drawnItems.cancelDrag(view);
      // An item outside the plan is drawn at its edge. Along an axis with little movement, its stored place stays.
      const placeAlong = (axis: keyof Point) => (Math.abs(movement[axis]) < tapTolerance ? item[axis] : place[axis]);
      const endPlace = { x: placeAlong('x'), y: placeAlong('y') };
      showAt(endPlace);
      drawnItems.dragged = undefined;
      onMove(item.key, endPlace);
    },
  };
}

/** Lets the user resize an item by its lower right corner. */
export function resizeItem(plan: DragContext, element: HTMLElement, item: PlanItem): ItemDrag | undefined {
  const { view, drawnItems, size: planSize, onResize } = plan;
  const { size: startSize } = item;
  if (!startSize || !onResize) return undefined;
  let size = startSize;
  const showWithSize = (now: Size) => {
    drawnItems.dragged = { ...item, size: now };
    positionItem(view, element, drawnItems.dragged, now);
    view.draw();
  };
  return {
    moveTo(x, y) {
      size = {
        width: Math.max(startSize.width + x / view.scale, planSize.width / 100),
        height: Math.max(startSize.height + y / view.scale, planSize.height / 100),
      };
      showWithSize(size);
    },
    end(isKept) {
      if (!isKept) return drawnItems.cancelDrag(view);
      drawnItems.dragged = undefined;
      onResize(item.key, size);
    },
  };
}
