import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { textWidth } from '../theme/textWidth';
import styles from './StateBanner.module.css';

interface StateBannerProps {
  label: string;
  /** A valid CSS colour, not the cloud's raw text. */
  colour: string;
  onPress?: () => void;
  id?: string;
}

/** The coloured bar at the top of an object's page that names its state. A tap changes the state. */
export const StateBanner = observer(function StateBanner({ label, colour, onPress, id }: StateBannerProps) {
  const bar = { className: styles.bar!, style: { background: colour }, 'data-testid': id };
  const width = textWidth(label || ' ', 700, 'Montserrat');
  const labelView = (
    <span className={styles.label} style={{ '--width': width }}>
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
    </div>
  );
});
