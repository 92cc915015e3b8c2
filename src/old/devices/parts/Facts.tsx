import { observer } from 'mobx-react-lite';
import type { Help } from '../../../ui/basics/explain';
import { HelpButton } from '../../../ui/basics/HelpButton';
import { Icon } from '../../../ui/icons/Icon';
import { textWidth } from '../../../ui/theme/textWidth';
import styles from './Facts.module.css';

export interface Fact {
  /** Replaces the value. */
  icon?: string;
  value?: string;
  label: string;
  /** What the value is exactly. */
  caption?: string;
  /**
   * "on" means that it is being heated or measured, "off" that it isn't or that nothing is known, "alarm" that it can't
   * be. A "current" value is green on dark pages.
   */
  tone?: 'on' | 'off' | 'alarm' | 'current';
  help?: Help;
}

/** Three facts about a programme, side by side. */
export const Facts = observer(function Facts({ facts }: { facts: readonly Fact[] }) {
  return (
    <div className={styles.facts} style={{ '--em': Math.max(1, ...facts.map(({ value = '' }) => textWidth(value))) }}>
      {facts.map(({ icon, value, label, caption, tone, help }, at) => (
        <div key={at} className={styles.fact} data-tone={tone}>
          <span className={styles.value}>
            {icon ? <Icon name={icon} size={30} /> : value}
            {help && <HelpButton help={help} />}
          </span>
          <small className={styles.label}>
            {label}
            {caption && <span>{caption}</span>}
          </small>
        </div>
      ))}
    </div>
  );
});
