import { useEffect, useState } from 'react';
import { basicShapes } from './basicShapes';
import styles from './Icon.module.css';

interface IconProps {
  /** The app's name for the icon, or the path of the picture that it replaces. */
  name: string;
  /** In pixels; scales with the text size. */
  size?: number;
  /** For screen readers; without it the icon is decorative. */
  label?: string;
}

/** An icon in the colour of the text. An unknown name leaves an empty box of the same size. */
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

// The app starts with the basic shapes. The first other icon loads the file with all others.
let shapeOf: ((name: string) => string | undefined) | undefined;
let loadingShapes: Promise<void> | undefined;

/** Loads that file. Call it early where icons are about to be shown. */
export function loadShapes(): Promise<void> {
  loadingShapes ??= import('./shapes').then(
    (shapes) => {
      shapeOf = shapes.shapeOf;
    },
    (error: unknown) => {
      loadingShapes = undefined;
      reportError(error);
    },
  );
  return loadingShapes;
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
