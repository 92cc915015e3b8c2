import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import styles from './StateBanner.module.css';

interface StateBannerProps {
  /** The state's name. */
  label: string;
  /** A colour that is safe in a style. */
  colour: string;
  isInactive?: boolean;
  onPress?: () => void;
  /** A line under the bar with actions of its own, such as what the object is used in. */
  below?: ReactNode;
  id?: string;
}

/** The coloured bar at the head of an object's page; a tap changes the state that it names. */
export function StateBanner({ label, colour, isInactive, onPress, below, id }: StateBannerProps) {
  const bar = { className: styles.bar!, style: { background: colour }, 'data-testid': id };
  const text = (
    <span className={styles.label} data-inactive={isInactive || undefined} style={{ '--letters': label.length }}>
      {label}
    </span>
  );
  return (
    <div className={styles.banner}>
      {onPress ? (
        <Button {...bar} onPress={onPress}>
          {text}
        </Button>
      ) : (
        <div {...bar}>{text}</div>
      )}
      {below && <div className={styles.below}>{below}</div>}
    </div>
  );
}
