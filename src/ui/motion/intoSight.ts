/** As the `ref` of an alert, or of another message: it is seen when it appears, however far the page is scrolled. */
export function intoSight(alert: HTMLElement | null): void {
  alert?.scrollIntoView({ block: 'center', behavior: 'smooth' });
}
