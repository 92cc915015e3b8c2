import type { PlanItem } from './Plan';
import { sizeOf } from './planGestures';
import type { PlanView, Size } from './planView';
import { positionItem } from './positionItem';

/** The DOM elements of a plan's items. They are moved directly, without a React render. */
export class DrawnItems {
  /** The item being dragged, with its current place or size. */
  dragged: PlanItem | undefined;
  /** The zoom at which the items were last positioned; undefined if they have to be positioned again. */
  scale: number | undefined;
  private elements = new Map<string, { element: HTMLElement; size: Size }>();

  /** Finds the elements of all items by their keys, and returns the size of the largest. */
  measure(layer: HTMLElement): Size {
    const itemElements = Array.from(layer.querySelectorAll<HTMLElement>(':scope > [data-item]'), (element) => {
      return [element.dataset.item!, { element, size: sizeOf(element) }] as const;
    });
    this.elements = new Map(itemElements);
    this.scale = undefined;
    const sizes = itemElements.map(([, { size }]) => size);
    return {
      width: Math.max(0, ...sizes.map(({ width }) => width)),
      height: Math.max(0, ...sizes.map(({ height }) => height)),
    };
  }

  position(view: PlanView, items: readonly PlanItem[]): void {
    for (const item of items) {
      const { element, size } = this.elements.get(item.key)!;
      positionItem(view, element, item.key === this.dragged?.key ? this.dragged : item, size);
    }
    this.scale = view.scale;
  }

  /** Returns the dragged item to its place, which the cloud may have changed during the drag. */
  cancelDrag(view: PlanView): void {
    this.dragged = undefined;
    this.scale = undefined;
    view.draw();
  }

  elementOf(key: string | undefined): HTMLElement | undefined {
    return this.elements.get(key ?? '')?.element;
  }
}
