import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { statusColour } from '../../controls/tones';
import { objectIcon, typeTitle } from '../../core/catalog/binding/facts';
import { objectStatus } from '../../core/catalog/binding/status';
import type { HealthEntry } from '../../core/lists/health';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { useApp } from '../../ui/appContext';
import { Icon } from '../../ui/icons/Icon';
import styles from './health.module.css';
import { batteryBars, linkLook } from './signs';

interface HealthCardProps {
  entry: HealthEntry;
  onPress: (object: CloudObject) => void;
}

/** A device with its links and its weakest battery. */
export const HealthCard = observer(function HealthCard({ entry, onPress }: HealthCardProps) {
  const { theme } = useApp();
  const { object, links, battery, isOffline, isWeak, isBatteryLow } = entry;
  const status = objectStatus(object);
  const system = object.relatedObjects.find(({ id }) => id === object.systemId && id !== object.id);
  const badges = [
    isOffline && 'app.attentionOffline',
    isWeak && 'app.healthWeak',
    isBatteryLow && 'app.healthBattery',
  ].filter((badge) => badge !== false);
  const bars = battery === undefined ? undefined : batteryBars(battery);
  return (
    <Button className={styles.card!} onPress={() => onPress(object)} data-testid={`health.object.${object.id}`}>
      <span className={styles.head}>
        <Icon name={objectIcon(object)} size={26} />
        <span className={styles.names}>
          <span className={styles.name}>{object.name || typeTitle(object)}</span>
          <span className={styles.place}>{system?.name ?? typeTitle(object)}</span>
        </span>
        <span className={styles.chevron}>
          <Icon name="forward" size={16} />
        </span>
      </span>
      <span className={styles.signs}>
        {links.map((link) => {
          const { icon, name, tone, level } = linkLook(link, isOffline);
          return (
            <span key={link.kind} className={styles.sign} role="img" aria-label={`${name}: ${level}`} data-tone={tone}>
              <Icon name={icon} size={23} />
              {name}
              {link.dbm !== undefined && ` ${link.dbm} dBm`}
            </span>
          );
        })}
        {bars !== undefined && (
          <span
            className={styles.sign}
            role="img"
            aria-label={`${catalogText('app.healthPower')}: ${bars}/4`}
            data-tone={isBatteryLow ? 'bad' : 'good'}
          >
            <Icon name={`qci-battery-level-${Math.max(bars, 1)}`} size={24} />
          </span>
        )}
        <span className={styles.status} style={{ color: statusColour(status, 'page', theme.isDark) }}>
          {status.label}
        </span>
      </span>
      {badges.length > 0 && (
        <span className={styles.place}>{badges.map((badge) => catalogText(badge)).join(' · ')}</span>
      )}
    </Button>
  );
});
