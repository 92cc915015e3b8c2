/** As the `ref` of an alert: it is seen when it appears, however far the page is scrolled. */
export function intoSight(alert: HTMLElement | null): void {
  alert?.scrollIntoView({ block: 'center', behavior: 'smooth' });
}
