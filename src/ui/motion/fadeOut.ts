import { prefersReducedMotion } from './prefersReducedMotion';

/** Fades out a copy of an element that is about to be removed, in the same place. */
export function fadeOut(element: HTMLElement, duration: number): void {
  const copy = element.cloneNode(true) as HTMLElement;
  // Tests have no animations.
  if (prefersReducedMotion() || !copy.animate) return;
  const { offsetTop: top, offsetLeft: left, offsetWidth: width } = element;
  copy.inert = true;
  copy.style.cssText = `position: absolute; top: ${top}px; left: ${left}px; width: ${width}px`;
  element.parentElement!.append(copy);
  copy.animate({ opacity: [1, 0] }, { duration, easing: 'ease-in', fill: 'forwards' }).onfinish = () => copy.remove();
}
