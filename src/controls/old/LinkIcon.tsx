import { Icon } from '../../ui/icons/Icon';
import styles from './LinkIcon.module.css';

interface LinkIconProps {
  link: 'wifi' | 'gsm';
  /** Whether the controller is connected by this link. */
  isOnline: boolean;
  level?: number;
}

const links = { wifi: { name: 'Wi-Fi', best: 4 }, gsm: { name: 'GSM', best: 5 } };

/** The signal strength of a controller's Wi-Fi or mobile network. */
export function LinkIcon({ link, isOnline, level = 0 }: LinkIconProps) {
  const { name, best } = links[link];
  const shown = level >= 0 && level < best ? level : best;
  return (
    <span className={styles.icon} data-online={isOnline || undefined}>
      <Icon name={`assets/icons/${link}${shown}.svg`} size={22} label={`${name}: ${shown}/${best}`} />
    </span>
  );
}
