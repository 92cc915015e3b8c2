import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from 'react-aria-components/Button';
import { textWidth } from '../theme/textWidth';
import styles from './StateBanner.module.css';

interface StateBannerProps {
  label: string;
  /** A valid CSS colour, not the cloud's raw text. */
  colour: string;
  isInactive?: boolean;
  onPress?: () => void;
  /** A line under the bar with actions of its own, such as what the object is used in. */
  below?: ReactNode;
  id?: string;
}

/** The coloured bar at the top of an object's page that names its state. A tap changes the state. */
export const StateBanner = observer(function StateBanner(props: StateBannerProps) {
  const { label, colour, isInactive, onPress, below, id } = props;
  const bar = { className: styles.bar!, style: { background: colour }, 'data-testid': id };
  const width = textWidth(label || ' ', 700, 'Montserrat');
  const labelView = (
    <span className={styles.label} data-inactive={isInactive || undefined} style={{ '--width': width }}>
      {label}
    </span>
  );
  return (
    <div className={styles.banner}>
      {onPress ? (
        <Button {...bar} onPress={onPress}>
          {labelView}
        </Button>
      ) : (
        <div {...bar}>{labelView}</div>
      )}
      {below && <div className={styles.below}>{below}</div>}
    </div>
  );
});
