import { useEffect, useState } from 'react';
import { basicShapes } from './basicShapes';
import styles from './Icon.module.css';

interface IconProps {
  /** The app's name for the icon, or the path of the picture it stands for. */
  name: string;
  /** In pixels; grows with the text. */
  size?: number;
  /** What a screen reader says; without it the icon is mere decoration. */
  label?: string;
}

/** Draws in the colour of the text. An unknown name leaves an empty box of the size. */
export function Icon({ name, size = 24, label }: IconProps) {
  const shape = useShape(name);
  return (
    <svg
      className={styles.icon}
      style={{ '--size': `${size}px` }}
      viewBox="0 0 24 24"
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
    >
      {shape && <path d={shape} />}
    </svg>
  );
}

// Few shapes come with the app. All others lie in one file, which the first icon that needs it loads.
let shapeOf: ((name: string) => string | undefined) | undefined;
let loading: Promise<void> | undefined;

/** For whoever knows that icons will come. */
export function loadShapes(): Promise<void> {
  loading ??= import('./shapes').then(
    (shapes) => {
      shapeOf = shapes.shapeOf;
    },
    (error: unknown) => {
      loading = undefined;
      reportError(error);
    },
  );
  return loading;
}

function useShape(name: string): string | undefined {
  const basic = basicShapes.get(name);
  const isMissing = !basic && !shapeOf;
  const [, drawAgain] = useState(false);
  useEffect(() => {
    if (isMissing) void loadShapes().then(() => drawAgain(true));
  }, [isMissing]);
  return basic ?? shapeOf?.(name);
}
