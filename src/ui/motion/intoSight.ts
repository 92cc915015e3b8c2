/** A `ref` for an alert or another message that scrolls it into view when it appears. */
export function intoSight(alert: HTMLElement | null): void {
  alert?.scrollIntoView({ block: 'center', behavior: 'smooth' });
}
