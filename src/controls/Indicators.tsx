import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Icon } from '../ui/icons/Icon';
import { wordWidth } from '../ui/theme/textWidth';
import type { Indicator } from './indicators';
import styles from './Indicators.module.css';
import { ModeIcon } from './modes/ModeIcon';

interface IndicatorsProps {
  indicators: readonly Indicator[];
}

/** Icons with labels, in one row or split evenly over two. */
export const IndicatorChips = observer(function IndicatorChips({ indicators }: IndicatorsProps) {
  if (!indicators.length) return null;
  const { length } = indicators;
  return (
    <ul className={styles.chips} style={{ '--count': length, '--half': Math.ceil(length / 2) }}>
      {indicators.map(({ kind, icon, label, text, isActive }) => (
        <li
          key={kind + icon}
          className={styles.chip}
          data-active={isActive || undefined}
          aria-label={text}
          title={text}
        >
          {kind === 'mode' ? <ModeIcon name={icon} isActive={isActive} size={26} /> : <Icon name={icon} size={26} />}
          <span className={styles.label} style={{ '--em': wordWidth(label, 500) }}>
            {label}
          </span>
        </li>
      ))}
    </ul>
  );
});

interface IndicatorIconsProps extends IndicatorsProps {
  /** Prefix of the test ids, such as "dashboard.tile.33.indicator". */
  id: string;
}

/** Icons without labels, in a compact row. */
export function IndicatorIcons({ indicators, id }: IndicatorIconsProps): ReactNode {
  return (
    <span className={styles.icons}>
      {indicators.map(({ kind, icon, text, isActive }) => (
        <span key={kind} data-active={isActive || undefined} title={text} data-testid={`${id}.${kind}`}>
          <Icon name={icon} size={20} label={text} />
        </span>
      ))}
    </span>
  );
}
