import type { PlanItem } from './Plan';
import { sizeOf } from './planGestures';
import type { PlanView, Size } from './planView';
import { putItem } from './putItem';

/** The items' elements on the screen. React draws nothing while the fingers move. */
export class DrawnItems {
  /** The item under the finger, as it is there. */
  held: PlanItem | undefined;
  private elements = new Map<string, { element: HTMLElement; size: Size }>();

  /** Finds the elements anew, by the keys that they carry, and tells how large the largest is. */
  measure(layer: HTMLElement): Size {
    const found = Array.from(layer.querySelectorAll<HTMLElement>(':scope > [data-item]'), (element) => {
      return [element.dataset.item!, { element, size: sizeOf(element) }] as const;
    });
    this.elements = new Map(found);
    const sizes = found.map(([, { size }]) => size);
    return {
      width: Math.max(0, ...sizes.map(({ width }) => width)),
      height: Math.max(0, ...sizes.map(({ height }) => height)),
    };
  }

  put(view: PlanView, items: readonly PlanItem[]): void {
    for (const item of items) {
      const { element, size } = this.elements.get(item.key)!;
      putItem(view, element, item.key === this.held?.key ? this.held : item, size);
    }
  }

  elementOf(key: string | undefined): HTMLElement | undefined {
    return this.elements.get(key ?? '')?.element;
  }
}
