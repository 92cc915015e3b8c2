import { observer } from 'mobx-react-lite';
import { objectIndicators } from '../../../controls/indicators';
import { IndicatorIcons } from '../../../controls/Indicators';
import { controllerNames, objectIcon } from '../../../core/catalog/binding/facts';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { Icon } from '../../../ui/icons/Icon';
import { ModeIcons } from './ModeIcons';
import { computedValue, type ModeIconsLook, useTile } from './tile';
import styles from './TileHeader.module.css';

interface TileHeaderProps {
  isSmall?: boolean;
  modeIcons?: ModeIconsLook;
  isOnBack?: boolean;
}

/** The object's icon, name and controller, followed by its mode icons and indicators. */
export const TileHeader = observer(function TileHeader({ isSmall, modeIcons, isOnBack }: TileHeaderProps) {
  const { object, columns, rows, mode, onTap } = useTile();
  const hasIcons = !isOnBack && mode !== 'editing' && mode !== 'recalled';
  const {
    icon,
    name,
    place: controller,
    indicators,
  } = computedValue(() => ({
    icon: objectIcon(object),
    name: object.name,
    place: controllerText(object),
    indicators: hasIcons && (columns > 1 || rows > 1) ? objectIndicators(object, 'tile') : [],
  }));
  return (
    <header className={styles.header} data-small={isSmall || undefined} data-editing={mode === 'editing' || undefined}>
      <span className={styles.icon}>
        <Icon name={icon} size={isSmall ? 16 : 30} />
      </span>
      <div className={styles.texts}>
        <h2 className={styles.name}>
          {onTap ? (
            <button type="button" className={styles.open} onClick={onTap}>
              {name}
            </button>
          ) : (
            name
          )}
        </h2>
        {controller && <p className={styles.place}>{controller}</p>}
      </div>
      {hasIcons && modeIcons && <ModeIcons {...modeIcons} />}
      {indicators.length > 0 && <IndicatorIcons indicators={indicators} id={`dashboard.tile.${object.id}.indicator`} />}
    </header>
  );
});

/** The controller's name, preceded by a note if the controller is offline. */
function controllerText(object: CloudObject): string | undefined {
  const system = systemOf(object);
  const name = system && controllerNames(object.relatedObjects.filter(({ isSystem }) => isSystem)).get(system.id);
  return system?.isSystemOffline ? `${catalogText('controllers.widgets.system.noConnection')} · ${name}` : name;
}

/** The controller that an object belongs to. */
export function systemOf(object: CloudObject): CloudObject | undefined {
  const { isSystem, systemId, relatedObjects } = object;
  return isSystem ? undefined : relatedObjects.find(({ id }) => id === systemId);
}
