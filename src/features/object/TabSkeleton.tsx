import { translate } from '../../core/texts/translate';
import styles from './TabSkeleton.module.css';

const widths = [55, 42, 62, 48];

/** Pulsing bars in place of a tab that is loading. */
export const TabSkeleton = () => (
  <div className={styles.skeleton} role="status" aria-label={translate('Loading')}>
    {widths.map((width) => (
      <span key={width} style={{ width: `${width}%` }} />
    ))}
  </div>
);
