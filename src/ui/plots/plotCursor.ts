import { fontOf, widthOf } from './plotLook';
import styles from './TimePlot.module.css';

/** The line at the moment that the user has tapped, with its time above. */
export class PlotCursor {
  readonly element = document.createElement('div');
  private readonly label = document.createElement('span');

  constructor() {
    this.element.className = styles.cursor ?? '';
    this.element.append(this.label);
  }

  hide(): void {
    this.element.hidden = true;
  }

  /**
   * Moves the cursor to a place in the plot, or hides it outside the plot.
   * @param clockTime The displayed time, as if it were UTC
   */
  place(x: number, plotWidth: number, clockTime: number, textSize: number): void {
    const isInside = x >= 0 && x <= plotWidth;
    this.element.hidden = !isInside;
    if (!isInside) return;
    const [day, clock] = new Date(clockTime).toISOString().split('T') as [string, string];
    this.label.textContent = `${clock.slice(0, 8)}\n${day.split('-').toReversed().join('.')}`;
    this.label.style.font = fontOf(textSize);
    // Keeps the label readable near the edges.
    const halfWidth = widthOf('00.00.0000', textSize) / 2 + 6;
    const shift = Math.max(halfWidth - x, 0) - Math.max(halfWidth - (plotWidth - x), 0);
    this.element.style.transform = `translateX(${x}px)`;
    this.label.style.transform = `translateX(calc(-50% + ${shift}px))`;
  }
}
