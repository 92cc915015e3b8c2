import { Icon } from '../../ui/icons/Icon';
import styles from './LinkIcon.module.css';

interface LinkIconProps {
  link: 'wifi' | 'gsm';
  /** Whether the controller is connected by this link. */
  isOnline: boolean;
  level?: number;
}

const links = { wifi: { name: 'Wi-Fi', maxLevel: 4 }, gsm: { name: 'GSM', maxLevel: 5 } };

/** The signal strength of a controller's Wi-Fi or mobile network. */
export function LinkIcon({ link, isOnline, level = 0 }: LinkIconProps) {
  const { name, maxLevel } = links[link];
  const shownLevel = level >= 0 && level < maxLevel ? level : maxLevel;
  return (
    <span className={styles.icon} data-online={isOnline || undefined}>
      <Icon name={`assets/icons/${link}${shownLevel}.svg`} size={22} label={`${name}: ${shownLevel}/${maxLevel}`} />
    </span>
  );
}
