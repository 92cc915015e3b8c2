import type { PlanItem } from './Plan';
import type { PlanView, Size } from './planView';

/**
 * Puts an item where it stands at the present zoom; one outside the plan at its edge. Only styles change that nothing
 * below inherits: with hundreds of items all else is too slow for a finger.
 */
export function putItem(view: PlanView, element: HTMLElement, item: Omit<PlanItem, 'view'>, ownSize: Size): void {
  const { scale } = view;
  const { size, rise = 0 } = item;
  const room = size ? { width: size.width * scale, height: size.height * scale } : ownSize;
  const { x, y } = view.placeWithin(item, room);
  const { style } = element;
  style.transform = `translate(${x * scale}px, ${y * scale - rise}px)`;
  if (!size) return;
  style.width = `${room.width}px`;
  style.height = `${room.height}px`;
}
