import type { Help } from '../../ui/basics/explain';
import { HelpButton } from '../../ui/basics/HelpButton';
import { Icon } from '../../ui/icons/Icon';
import styles from './Facts.module.css';

export interface Fact {
  /** In place of a value. */
  icon?: string;
  value?: string;
  label: string;
  /** "on" is being heated or measured, "off" isn't, "alarm" can't be. */
  tone?: 'on' | 'off' | 'alarm';
  help?: Help;
}

/** Three things that a programme tells of itself, side by side. */
export const Facts = ({ facts }: { facts: readonly Fact[] }) => (
  <div className={styles.facts}>
    {facts.map(({ icon, value, label, tone, help }, at) => (
      <div key={at} className={styles.fact} data-tone={tone}>
        <span className={styles.value}>
          {icon ? <Icon name={icon} size={30} /> : value}
          {help && <HelpButton help={help} />}
        </span>
        <small className={styles.label}>{label}</small>
      </div>
    ))}
  </div>
);
