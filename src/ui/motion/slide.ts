import { prefersReducedMotion } from './prefersReducedMotion';

/** Animates an element that has moved, starting `from` pixels below its new position. */
export function slide(element: Element, from: number): Animation | undefined {
  if (!from || prefersReducedMotion()) return undefined;
  for (const earlier of element.getAnimations()) earlier.cancel();
  return element.animate([{ translate: `0 ${from}px` }, { translate: '0 0' }], { duration: 200, easing: 'ease-out' });
}
