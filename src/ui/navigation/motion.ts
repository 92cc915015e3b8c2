import { prefersReducedMotion } from '../motion/prefersReducedMotion';
import type { Entry } from './entry';

/** How an entry enters and leaves. */
interface Motion {
  /** Where it comes from, and goes to. */
  away: Keyframe;
  /** In milliseconds, to enter and to leave. */
  durations: readonly [number, number];
}

const easing = 'cubic-bezier(0.32, 0.72, 0, 1)';
const atRest: Keyframe = { transform: 'none', opacity: '1' };
const motions: Record<Entry['kind'], Motion> = {
  page: { away: { transform: 'translateX(100%)' }, durations: [320, 280] },
  sheet: { away: { transform: 'translateY(100%)' }, durations: [320, 280] },
  dialog: { away: { transform: 'scale(1.08)', opacity: '0' }, durations: [200, 150] },
};
const aside: Keyframe = { transform: 'translateX(-28%)' };

/**
 * Animates an entry in, or out from its current position. A page pushes the page below slightly aside. Of a sheet or
 * dialog, the surface moves, and the shade behind it fades.
 */
export async function animateEntry(
  { kind, phase, element }: Entry,
  below: HTMLElement | null | undefined,
): Promise<void> {
  if (prefersReducedMotion()) return;
  const isLeaving = phase === 'leaving';
  const { away, durations } = motions[kind];
  const timing = { duration: durations[Number(isLeaving)], easing };
  const inOrder = (steps: Keyframe[]) => (isLeaving ? steps : steps.reverse());
  const move = async (part: Element, outside: Keyframe) => {
    const { transform, opacity } = isLeaving ? getComputedStyle(part) : atRest;
    const fill = isLeaving ? 'forwards' : 'none';
    const animation = part.animate(inOrder([{ transform, opacity }, outside]), { ...timing, fill });
    await animation.finished.catch(() => undefined);
  };
  below?.animate(inOrder([aside, atRest]), timing);
  if (kind === 'page') return move(element!, away);
  void move(element!.firstElementChild!, { opacity: '0' });
  await move(element!.lastElementChild!, away);
}
