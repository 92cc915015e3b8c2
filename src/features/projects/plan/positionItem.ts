import type { PlanItem } from './Plan';
import type { PlanView, Size } from './planView';

/**
 * Positions an item for the current zoom; one outside the plan is drawn at its edge. Only changes styles that children
 * don't inherit: with hundreds of items, anything else is too slow for a gesture.
 */
export function positionItem(view: PlanView, element: HTMLElement, item: Omit<PlanItem, 'view'>, viewSize: Size): void {
  const { scale } = view;
  const { size, rise = 0 } = item;
  const itemSize = size ? { width: size.width * scale, height: size.height * scale } : viewSize;
  const { x, y } = view.placeWithin(item, itemSize);
  const { style } = element;
  style.transform = `translate(${x * scale}px, ${y * scale - rise}px)`;
  if (!size) return;
  style.width = `${itemSize.width}px`;
  style.height = `${itemSize.height}px`;
}
