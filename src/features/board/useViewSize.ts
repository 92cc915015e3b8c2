import { type RefObject, useEffect, useState } from 'react';
import { useApp } from '../../ui/appContext';

/** The size of an element; until that has been measured, of the screen. */
export function useViewSize(element: RefObject<HTMLElement | null>) {
  const { screen } = useApp().platform;
  const [size, setSize] = useState({ width: screen.width, height: screen.height });
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      const { width, height } = entry!.contentRect;
      setSize((last) => (last.width === width && last.height === height ? last : { width, height }));
    });
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
