import { type ReactNode, useEffect, useRef } from 'react';

/** Stands at the end of a list and tells once that it has come into sight, or nearly so. */
export function ReachedEnd({ onReach, children }: { onReach: () => void; children?: ReactNode }) {
  const mark = useRef<HTMLDivElement>(null);
  const latest = useRef(onReach);
  useEffect(() => {
    latest.current = onReach;
  });
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some((entry) => entry.isIntersecting)) return;
        observer.disconnect();
        latest.current();
      },
      { rootMargin: '300px' },
    );
    observer.observe(mark.current!);
    return () => observer.disconnect();
  }, []);
  return <div ref={mark}>{children}</div>;
}
