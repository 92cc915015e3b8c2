import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { prefersReducedMotion } from './prefersReducedMotion';

/** Animates its height when the height of its content changes. */
export function AnimatedHeight({ duration = 300, children }: { duration?: number; children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const container = content.current!.parentElement!;
    let lastHeight: number | undefined;
    const observer = new ResizeObserver(([entry]) => {
      const height = entry!.contentRect.height;
      // In long lists most changes happen far outside the viewport.
      const isSeen = lastHeight !== undefined && Math.min(lastHeight, height) < innerHeight;
      if (isSeen && !prefersReducedMotion()) {
        const frames = [lastHeight, height].map((value) => ({ height: `${value}px`, overflow: 'clip' }));
        container.animate(frames, { duration, easing: 'ease-in-out' });
      }
      lastHeight = height;
    });
    observer.observe(content.current!);
    return () => observer.disconnect();
  }, [duration]);

  return (
    <div>
      <div ref={content}>{children}</div>
    </div>
  );
}
