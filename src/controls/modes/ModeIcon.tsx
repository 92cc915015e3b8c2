import { createContext, type ReactNode, useContext } from 'react';
import { Icon } from '../../ui/icons/Icon';
import styles from './ModeIcon.module.css';

/** The style of mode icons: "colorful" has thicker lines. The gallery of tiles shows both. */
export const IconStyle = createContext<'classic' | 'colorful'>('classic');

const radiator = (
  <>
    <rect x="4" y="7" width="20" height="17" rx="2" />
    <path d="M9,7v17M14,7v17M19,7v17M2,11h2M24,20h2M8,24v2M20,24v2" />
  </>
);

// Drawn for a view box of 28 × 28.
const drawings: Readonly<Record<string, ReactNode>> = {
  flame: (
    <path d="M14.5,2.5c.5,4.5 6.5,6.5 6.5,13.5a7,7.5 0 0 1 -14,0c0,-3.2 1.5,-5.2 3,-6.7c.2,1.8 .8,2.9 1.8,3.5c-.4,-4.3 .7,-7.9 2.7,-10.3ZM14,23.5c-1.8,0 -3,-1.3 -3,-3c0,-2 2,-2.8 3,-5c1,2.2 3,3 3,5c0,1.7 -1.2,3 -3,3Z" />
  ),
  radiator: (
    <>
      {radiator}
      <path d="M9,5c-1.2,-1.2 1.2,-2 0,-3.4M14,5c-1.2,-1.2 1.2,-2 0,-3.4M19,5c-1.2,-1.2 1.2,-2 0,-3.4" />
    </>
  ),
  faucet: (
    <path d="M4,10.5h10a6.5,6.5 0 0 1 6.5,6.5v1h-5v-1a1.5,1.5 0 0 0 -1.5,-1.5h-10M10,10.5v-4M6,6.5h8M18,20.8c1.2,1.5 1.7,2.2 1.7,3.1a1.7,1.7 0 0 1 -3.4,0c0,-.9 .5,-1.6 1.7,-3.1Z" />
  ),
  pump: (
    <>
      <circle cx="14" cy="14" r="6.5" />
      <path d="M2,14h5.5M20.5,14h5.5" />
      {[0, 120, 240].map((angle) => (
        <path key={angle} d="M14,14c-2,-1 -2,-3 0,-4.5" transform={`rotate(${angle} 14 14)`} />
      ))}
    </>
  ),
  summer: (
    <>
      {radiator}
      <path d="M2,26L26,2" />
    </>
  ),
  cascade: (
    <>
      {[3, 11, 19].map((x) => (
        <rect key={x} x={x} y="11" width="6" height="13" rx="1.5" />
      ))}
      <path d="M6,11v-5h16v5M14,6v5M5,20h2M13,20h2M21,20h2" />
    </>
  ),
  rotation: <path d="M5,14a9,9 0 0 1 15.5,-6.2l2.5,2.2M23,5v5h-5M23,14a9,9 0 0 1 -15.5,6.2l-2.5,-2.2M5,23v-5h5" />,
  request: <path d="M12,16.5v-10.5a3,3 0 0 0 -6,0v10.5a5,5 0 1 0 6,0ZM9,20v-9M20.5,21v-13M17,11.5l3.5,-3.5l3.5,3.5" />,
  thermostat: (
    <>
      <rect x="5" y="4" width="18" height="20" rx="4" />
      <circle cx="14" cy="12" r="4.5" />
      <path d="M14,12l1.8,-1.8M10.5,20h7" />
    </>
  ),
};

interface ModeIconProps {
  name: string;
  /** The icon to show if there is none of this name; by default a question mark. */
  fallback?: string;
  isActive: boolean;
  size: number;
}

/** The icon of a heating mode, which pulses while the mode is on and is dimmed while it is off. */
export function ModeIcon({ name, fallback = '', isActive, size }: ModeIconProps) {
  const isColourful = useContext(IconStyle) === 'colorful';
  const drawing = drawings[Object.hasOwn(drawings, name) ? name : fallback];
  return (
    <span className={styles.mode} data-active={isActive || undefined}>
      {drawing ? (
        <svg viewBox="0 0 28 28" width={size} height={size} strokeWidth={isColourful ? 2 : 1} aria-hidden="true">
          {drawing}
        </svg>
      ) : (
        <Icon name="qci-help" size={size} />
      )}
    </span>
  );
}
