import { prefersReducedMotion } from '../motion/prefersReducedMotion';
import type { Entry } from './entry';

type AnimatedStyle = { transform?: string; opacity?: string };

const easing = 'cubic-bezier(0.32, 0.72, 0, 1)';
const atRest: AnimatedStyle = { transform: 'none', opacity: '1' };
const away: Record<Entry['kind'], AnimatedStyle> = {
  page: { transform: 'translateX(100%)' },
  sheet: { transform: 'translateY(100%)' },
  dialog: { transform: 'scale(1.08)', opacity: '0' },
};
const aside: AnimatedStyle = { transform: 'translateX(-28%)' };

/** The elements to animate: the whole page, or a sheet's or dialog's surface and the shade behind it. */
function animatedParts(kind: Entry['kind'], element: HTMLElement): { body: Element; shade?: Element } {
  return kind === 'page' ? { body: element } : { shade: element.firstElementChild!, body: element.lastElementChild! };
}

async function animate(
  element: Element | undefined,
  from: AnimatedStyle | undefined,
  to: AnimatedStyle,
  duration: number,
) {
  if (!element) return;
  const current = getComputedStyle(element);
  const start = from ?? { transform: current.transform, opacity: current.opacity };
  const animation = element.animate([start, to], {
    duration,
    easing,
    fill: to === atRest ? 'none' : 'forwards',
  });
  await animation.finished.catch(() => undefined);
}

/** Animates an entry in. A page pushes the page below slightly aside. */
export async function moveIn(kind: Entry['kind'], element: HTMLElement, below?: HTMLElement): Promise<void> {
  if (prefersReducedMotion()) return;
  const { body, shade } = animatedParts(kind, element);
  const duration = kind === 'dialog' ? 200 : 320;
  below?.animate([atRest, aside], { duration, easing });
  void animate(shade, { opacity: '0' }, atRest, duration);
  await animate(body, away[kind], atRest, duration);
}

/** Animates an entry out, starting from its current position. */
export async function moveOut(kind: Entry['kind'], element: HTMLElement, below?: HTMLElement): Promise<void> {
  if (prefersReducedMotion()) return;
  const { body, shade } = animatedParts(kind, element);
  const duration = kind === 'dialog' ? 150 : 280;
  below?.animate([aside, atRest], { duration, easing });
  void animate(shade, undefined, { opacity: '0' }, duration);
  await animate(body, undefined, away[kind], duration);
}
